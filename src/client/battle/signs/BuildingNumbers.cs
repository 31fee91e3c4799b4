namespace Trelm.Battle;

/// <summary>The summed numbers over a building, as the building needs them. These show nothing: the overlays put theirs in their place.</summary>
public class BuildingNumbers
{
    public virtual void Init(CombatBuildingIns building) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <inheritdoc cref="TroopNumbers.AddDamage"/>
    public virtual void AddDamage(int damage) { }
}
