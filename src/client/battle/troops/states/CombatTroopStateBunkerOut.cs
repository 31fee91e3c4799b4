namespace Trelm.Battle;

/// <summary>The infantry of a troop leaves its bunker, which is then dismantled.</summary>
public sealed class CombatTroopStateBunkerOut : CombatTroopStatePlacing
{
    Vector3 _targetPos;

    protected override void Begin(FSMChangeStateParam param)
    {
        _targetPos = mAgent.GetPosition();
        mAgent.m_infantryBunker?.Dismantle(_targetPos);
    }

    /// <summary>Lets the soldiers walk back to their places in the formation.</summary>
    protected override void RefreshUnitToPerform()
    {
        mAgent.BindedArmy?.SetObjPos(_targetPos);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToIdle();
    }
}
