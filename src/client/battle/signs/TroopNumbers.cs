namespace Trelm.Battle;

/// <summary>The summed numbers over a troop, as the troop needs them. These show nothing: the overlays put theirs in their place.</summary>
public class TroopNumbers
{
    public virtual void Init(CombatTroopIns troop) { }
    public virtual void Destroy() { }
    public virtual void Update() { }

    /// <summary>Adds to the number that is shown next.</summary>
    public virtual void AddDamage(int damage) { }

    /// <summary>Shows what a skill did at once.</summary>
    /// <param name="change">Below 0 for damage.</param>
    public virtual void ShowTroopSkillNum(int change, EKillType killType) { }
}
