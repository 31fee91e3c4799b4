namespace Trelm.Battle;

/// <summary>A weapon as its projectiles see it.</summary>
public interface IWeapon
{
    /// <summary>Where the current shot leaves.</summary>
    Vector3 GetCurFirePointPos();

    WeaponData GetWeaponData();
}
