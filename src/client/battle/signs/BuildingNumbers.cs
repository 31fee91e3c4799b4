namespace Trelm.Battle;

/// <summary>Base class for the damage numbers above a building. It shows nothing itself; the UI registers a subclass that does.</summary>
public class BuildingNumbers
{
    public virtual void Init(CombatBuildingIns building) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <inheritdoc cref="TroopNumbers.AddDamage"/>
    public virtual void AddDamage(int damage) { }
}
