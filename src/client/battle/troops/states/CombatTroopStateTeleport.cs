namespace Trelm.Battle;

/// <summary>Moves the troop to another position at once.</summary>
public sealed class CombatTroopStateTeleport : FSMStateBase<CombatTroopIns>
{
    /// <summary>A bunker is kept when the troop moves by no more than this distance.</summary>
    const float MaxBunkerDistance = 1f;

    /// <summary>Moves the army and all living figures to the position in the parameters.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var troopPos = param.vec3Val1;
        var showsEffect = param.boolVal1;
        // Remove the bunker if the troop moves away from it. Otherwise an empty bunker would stay behind.
        var leavesBunker = Vector3.Distance(mAgent.GetPosition(), troopPos) > MaxBunkerDistance;
        if (leavesBunker) mAgent.m_infantryBunker?.Reset();
        mAgent.BindedArmy?.SetObjPos(troopPos);
        if (showsEffect) mAgent.ShowTeleportFx(troopPos);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (!unit.IsAlive) continue;
            var unitPos = troopPos + unit.GetOffsetPosInTroop();
            unit.SetBornPosition(unitPos);
            unit.ClearFinalPos();
            unit.ChangeStateToIdle();
            if (showsEffect) unit.ShowTeleportFx(unitPos);
        }
    }
}
