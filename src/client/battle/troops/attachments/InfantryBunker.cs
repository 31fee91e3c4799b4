namespace Trelm.Battle;

/// <summary>The bunker that infantry builds, and that hits wear down.</summary>
public sealed class InfantryBunker
{
    public void Init(CombatTroopIns troop) { }
    public void Destroy() { }
    public void Update() { }

    /// <param name="isBegin">It rises; else it stands.</param>
    public void Build(Vector3 position, bool isBegin) { }
    public void Dismantle(Vector3 position) { }
    public void Explode(Vector3 position) { }
    public void Reset() { }

    /// <summary>The troop was hit.</summary>
    public void Hurt() { }

    /// <summary>A figure has left the troop.</summary>
    public void AddDeadUnit(InstancedCombatUnit? unit) { }
}
