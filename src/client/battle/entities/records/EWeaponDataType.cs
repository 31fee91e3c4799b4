namespace Trelm.Battle;

/// <summary>The two weapons of a figure.</summary>
public enum EWeaponDataType { E_MainWeapon = 1, E_SecondaryWeapon = 2 }
