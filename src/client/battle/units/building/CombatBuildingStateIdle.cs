namespace Trelm.Battle;

/// <summary>The building is at peace.</summary>
public sealed class CombatBuildingStateIdle : FSMStateBase<CombatBuildingIns>
{
    public override void Update(float dt)
    {
        base.Update(dt);
        // nobody will fire what is reported after the fight
        if (mAgent.baseUnit is { IsBattle: false }) mAgent.m_damageMgr.Clear();
    }
}
