namespace Trelm.Battle;

/// <summary>Base class for the damage numbers above a troop. It shows nothing itself; the UI registers a subclass that does.</summary>
public class TroopNumbers
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <summary>Adds damage to the total that is shown next.</summary>
    public virtual void AddDamage(int damage) { }

    /// <summary>Shows at once how a skill has changed the hit points.</summary>
    /// <param name="change">The change of the hit points, which is negative for damage.</param>
    public virtual void ShowTroopSkillNum(int change, EKillType killType) { }
}
