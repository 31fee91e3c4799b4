namespace Trelm.Battle;

/// <summary>Infantry leaves its bunker, which folds away.</summary>
public sealed class CombatTroopStateBunkerOut : CombatTroopStatePlacing
{
    Vector3 _targetPos;

    protected override void Begin(FSMChangeStateParam param)
    {
        _targetPos = mAgent.GetPosition();
        mAgent.m_infantryBunker?.Dismantle(_targetPos);
    }

    protected override void RefreshUnitToPerform()
    {
        mAgent.BindedArmy?.SetObjPos(_targetPos);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToIdle();
    }
}
