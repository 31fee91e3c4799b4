namespace Trelm.Battle;

/// <summary>
/// Base class for the damage numbers above a troop. It shows nothing itself. The UI registers a subclass that shows them.
/// </summary>
public class TroopNumbers
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <summary>Adds damage to the sum that is shown as the next number.</summary>
    public virtual void AddDamage(int damage) { }

    /// <summary>Shows a number at once, for the damage or healing by a skill.</summary>
    /// <param name="change">The change of the hit points, which is negative for damage.</param>
    public virtual void ShowTroopSkillNum(int change, EKillType killType) { }
}
