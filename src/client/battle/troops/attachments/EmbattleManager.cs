namespace Trelm.Battle;

/// <summary>The places in an emplacement, each for one gun.</summary>
public sealed class EmbattleManager
{
    public void Init(CombatTroopIns troop) { }
    public void Destroy() { }

    /// <summary>From the troop's place; zero where all are taken.</summary>
    public Vector3 GetEmbattlePos(InstancedCombatUnit unit) => default;
}
