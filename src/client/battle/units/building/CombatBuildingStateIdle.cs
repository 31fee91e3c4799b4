namespace Trelm.Battle;

/// <summary>The building is not in a fight.</summary>
public sealed class CombatBuildingStateIdle : FSMStateBase<CombatBuildingIns>
{
    public override void Update(float dt)
    {
        base.Update(dt);
        // Apply hits that are reported after the fight at once, because the building will not fire any more.
        if (mAgent.baseUnit is { IsBattle: false }) mAgent.m_damageMgr.Clear();
    }
}
