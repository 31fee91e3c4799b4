namespace Trelm.Battle;

public enum EWeaponDataType { E_MainWeapon = 1, E_SecondaryWeapon = 2 }
