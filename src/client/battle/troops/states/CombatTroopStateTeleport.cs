namespace Trelm.Battle;

/// <summary>Moves the troop to another position at once.</summary>
public sealed class CombatTroopStateTeleport : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var place = param.vec3Val1;
        // Remove the bunker when the troop leaves it. Otherwise it would stay behind, empty.
        if (Vector3.Distance(mAgent.GetPosition(), place) > 1f) mAgent.m_infantryBunker?.Reset();
        mAgent.BindedArmy?.SetObjPos(place);
        if (param.boolVal1) mAgent.ShowTeleportFx(place);
        foreach (var unit in mAgent.m_units ?? [])
        {
            if (!unit.IsAlive) continue;
            var own = place + unit.GetOffsetPosInTroop();
            unit.SetBornPosition(own);
            unit.ClearFinalPos();
            unit.ChangeStateToIdle();
            if (param.boolVal1) unit.ShowTeleportFx(own);
        }
    }
}
