namespace Trelm.Battle;

/// <summary>The properties of a weapon that its projectiles need.</summary>
public interface IWeapon
{
    /// <summary>Position of the muzzle that fires the current shot.</summary>
    Vector3 GetCurFirePointPos();

    WeaponData GetWeaponData();
}
