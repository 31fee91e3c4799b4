namespace Trelm.Battle;

/// <summary>
/// Base class for the bar, the level badge and the damage numbers above a figure. It shows nothing itself. The UI registers a subclass that
/// shows them.
/// </summary>
public class UnitSign
{
    public virtual void Init(InstancedCombatUnit unit, int hp, int maxHp, int level) { }
    public virtual void Destroy() { }
    public virtual void Update(float dt) { }

    /// <summary>Moves the bar, the badge and the numbers to the figure. Called when the figure has moved.</summary>
    public virtual void UpdatePos() { }

    public virtual void SetEnable(bool enable) { }

    /// <summary>Sets the hit points that the bar shows.</summary>
    /// <param name="isActive">True to show the bar for a while, as after a hit.</param>
    public virtual void SetHp(int curHp, int maxHp, bool isActive) { }

    public virtual void SetLv(int level) { }

    /// <summary>Lets a damage number rise above the figure.</summary>
    /// <param name="killType">Contains the style of the number.</param>
    public virtual void DamageNum(EKillType killType, int number) { }
}
