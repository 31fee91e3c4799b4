namespace Trelm.Battle;

/// <summary>Bar, badge and numbers over one figure, as the figure needs them. This one shows nothing: the overlays put theirs in its place.</summary>
public class UnitSign
{
    public virtual void Init(InstancedCombatUnit unit, int hp, int maxHp, int level) { }
    public virtual void Destroy() { }
    public virtual void Update(float dt) { }

    /// <summary>The figure has moved.</summary>
    public virtual void UpdatePos() { }

    public virtual void SetEnable(bool enable) { }

    /// <param name="isActive">The bar is shown for a while, as after a hit.</param>
    public virtual void SetHp(int curHp, int maxHp, bool isActive) { }

    public virtual void SetLv(int level) { }
    public virtual void DamageNum(EKillType killType, int number) { }
}
