namespace Trelm.Battle;

/// <summary>The troop marches along a path.</summary>
public sealed class CombatTroopStateMove : FSMStateBase<CombatTroopIns>
{
    /// <summary>Sends all figures along the path whose map nodes the parameters contain.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var pathIds = param.intlistVal1;
        var isStart = param.boolVal1;
        if (pathIds is not [var firstAreaId, ..] || mAgent.m_units is not { Count: > 0 } units) return;
        var direction = (AreaUtil.CalcAreaPos(firstAreaId) - mAgent.GetTroopCenterPos()).Normalised();
        foreach (var unit in units) unit.ChangeStateToMove(pathIds, isStart, direction);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        mAgent.selectedHalo?.UpdateRot(dt, mAgent.forward);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        foreach (var unit in mAgent.m_units ?? []) unit.ClearMoveTargetPos();
    }
}
