namespace Trelm.Battle;

/// <summary>The troop marches along a path.</summary>
public sealed class CombatTroopStateMove : FSMStateBase<CombatTroopIns>
{
    /// <summary>
    /// Sends all figures along the path in the parameters, which is either a new path or the continuation of the current one.
    /// </summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var pathIds = param.intlistVal1;
        var isNewPath = param.boolVal1;
        if (pathIds is not [var firstAreaId, ..] || mAgent.m_units is not { Count: > 0 } units) return;
        var startDirection = (AreaUtil.CalcAreaPos(firstAreaId) - mAgent.GetTroopCenterPos()).Normalised();
        foreach (var unit in units) unit.ChangeStateToMove(pathIds, isNewPath, startDirection);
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
