namespace Trelm.Battle;

/// <summary>
/// Base class for the bar, the level badge and the numbers above a unit. It shows nothing itself; the UI registers a subclass that does.
/// </summary>
public class UnitSign
{
    public virtual void Init(InstancedCombatUnit unit, int hp, int maxHp, int level) { }
    public virtual void Destroy() { }
    public virtual void Update(float dt) { }

    /// <summary>Moves the bar, the badge and the numbers to the unit. Called when the unit has moved.</summary>
    public virtual void UpdatePos() { }

    public virtual void SetEnable(bool enable) { }

    /// <param name="isActive">True to show the bar for a while, as after a hit.</param>
    public virtual void SetHp(int curHp, int maxHp, bool isActive) { }

    public virtual void SetLv(int level) { }
    public virtual void DamageNum(EKillType killType, int number) { }
}
