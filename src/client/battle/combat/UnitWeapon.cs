namespace Trelm.Battle;

/// <summary>A figure's weapon. It fires when a clip says so, and hits what the server has said.</summary>
public sealed class UnitWeapon : IWeapon
{
    public InstancedCombatUnit m_unit = null!;
    public EWeaponDataType m_weaponType;
    public WeaponData m_data = WeaponData.DefaultVal;

    /// <param name="weaponId">0 for the one that the army has.</param>
    public void Init(InstancedCombatUnit unit, EWeaponDataType weaponType, uint weaponId) { }

    public void SetData(uint weaponId) { }

    /// <summary>One shot.</summary>
    /// <param name="target">Without one it misses.</param>
    public void Fire(InstancedCombatUnit? target) { }

    /// <summary>Hands the shot to a projectile, which then brings the damage; false where the kind has none.</summary>
    public bool UseBullet(int bulletType, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data) => false;

    /// <summary>Whether the next shot is due; every call takes the time off the interval.</summary>
    public bool IsReadyFire(float dt) => false;

    public void ResetAttackInterval() { }
    public bool IsReloadingWeapon() => true;

    /// <summary>The figure begins to fight: its weapon is loaded.</summary>
    public void InitMaxClipCapacity() { }

    public void SetReloading(bool isReloading) { }
    public bool GetReloading() => false;

    /// <summary>For the bar of a troop whose weapons have many shots.</summary>
    public bool IsKatyushaReloading() => true;

    public WeaponData GetWeaponData() => m_data;
    public Vector3 GetCurFirePointPos() => default;
    public Quaternion GetCurFirePointRot() => Quaternion.Identity;
}
