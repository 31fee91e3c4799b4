namespace Trelm.Battle;

/// <summary>Configuration that all troops of one type of army share.</summary>
[Exposed]
public sealed class ArmyData
{
    public Dictionary<EWeaponDataType, uint> weaponDatas = [];

    /// <summary>Not used by the client itself, but scripts can read it.</summary>
    public int population;

    /// <inheritdoc cref="population"/>
    public float recover;

    /// <summary>Percentage of the full hit points that a garrisoned troop recovers per second, in addition to its own recovery.</summary>
    public float garrisonRecover;

    /// <summary>Ids of the meshes for the figures of the army. New figures use the first one.</summary>
    public List<int> combatUnitMeshs = [];

    /// <summary>Sounds for a troop that has recovered completely, is badly damaged, or has died.</summary>
    public string sdTroopWell = "", sdTroopInjury = "", sdTroopDead = "";

    /// <summary>Id of the army's weapon of this type, or 0 when it has none.</summary>
    public uint GetWeaponId(EWeaponDataType type)
    {
        if (weaponDatas.TryGetValue(type, out var weaponId)) return weaponId;
        weaponDatas[type] = 0;
        return 0;
    }

    public void AddWeaponData(EWeaponDataType type, uint weaponId) => weaponDatas[type] = weaponId;
}
