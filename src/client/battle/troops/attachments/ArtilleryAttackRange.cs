namespace Trelm.Battle;

/// <summary>The ring that shows how far guns reach.</summary>
public sealed class ArtilleryAttackRange
{
    public void Init(CombatTroopIns troop, float radius) { }
    public void Destroy() { }
    public void Update() { }

    /// <summary>The troop has moved.</summary>
    public void UpdatePos() { }
}
