namespace Trelm.Battle;

/// <summary>A projectile in flight. It alone brings its shot's damage to the target.</summary>
public abstract class BaseBullet
{
    /// <summary>Which projectile a weapon fires.</summary>
    public enum BulletType { eNone, eStraight, eParabola }

    /// <summary>Its place in the registry; -1 outside.</summary>
    public int idxInList = -1;

    protected InstancedCombatUnit? _attacker, _target;
    protected IWeapon _attackerWeapon = null!;

    /// <summary>Its own copy of the event; null where the shot had none.</summary>
    protected DamageMgr.DamageData? _damageData;

    /// <summary>Sizes of the effects on the ground and on the target.</summary>
    protected Vector3 _attackerFxScale, _targetFxScale;

    /// <summary>Launches it. Who overrides a step calls the base version first.</summary>
    /// <param name="data">The caller's, who gives it back.</param>
    public virtual void OnInit(IWeapon weapon, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data) { }

    public abstract void Update(float dt);

    public virtual void Destroy() { }

    protected void AddCrater(Vector3 position, string craterResId) { }
}
