namespace Trelm.Battle;

/// <summary>The building is not in a fight.</summary>
public sealed class CombatBuildingStateIdle : FSMStateBase<CombatBuildingIns>
{
    /// <summary>Applies the hits by this building that the server reports after the fight.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // A reported hit normally waits for the next shot of the building. After the fight there is no such shot, so Clear applies the hit.
        if (mAgent.baseUnit is { IsBattle: false }) mAgent.m_damageMgr.Clear();
    }
}
