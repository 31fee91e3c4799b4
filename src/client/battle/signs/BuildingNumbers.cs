namespace Trelm.Battle;

/// <summary>
/// Base class for the damage numbers above a building. It shows nothing itself. The UI registers a subclass that shows them.
/// </summary>
public class BuildingNumbers
{
    public virtual void Init(CombatBuildingIns building) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <inheritdoc cref="TroopNumbers.AddDamage"/>
    public virtual void AddDamage(int damage) { }
}
