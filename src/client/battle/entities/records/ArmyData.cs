namespace Trelm.Battle;

/// <summary>What all troops of one kind of army share.</summary>
[Exposed]
public sealed class ArmyData
{
    public Dictionary<EWeaponDataType, uint> weaponDatas = [];
    public int population;
    public float recover;

    /// <summary>Percent of the full hit points that a garrisoned troop gets back in a second, beyond its own recovery.</summary>
    public float garrisonRecover;

    /// <summary>The meshes of its figures; the first one is that of a new figure.</summary>
    public List<int> combatUnitMeshs = [];

    /// <summary>Sounds of a troop that is whole again, badly hit, and gone.</summary>
    public string sdTroopWell = "", sdTroopInjury = "", sdTroopDead = "";

    /// <summary>0 for a weapon that the army lacks, which it then has with that id.</summary>
    public uint GetWeaponId(EWeaponDataType type) => weaponDatas.TryGetValue(type, out var id) ? id : weaponDatas[type] = 0;

    public void AddWeaponData(EWeaponDataType type, uint weaponId) => weaponDatas[type] = weaponId;
}
