using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Configuration of armies and buildings.</summary>
public static partial class DataCacheUtil
{
    /// <summary>
    /// Returns the configuration of an army. If it is missing, the scripts are asked to create it. Returns null when they do not.
    /// </summary>
    public static ArmyData? TryGetArmyData(uint armyId)
    {
        if (Cache.armyDatas.TryGetValue(armyId, out var army)) return army;
        return AskScripts(Cache.armyDatas, armyId, LuaMgr.Running?.LuaFuncTryCreateCacheArmyData);
    }

    [NotExposed] public static ArmyData GetArmyData(uint armyId) => GetOrCreate(Cache.armyDatas, armyId);

    /// <summary>Sets the basic values of an army's configuration, and clears its list of meshes.</summary>
    /// <param name="population">Not used by the client itself, but scripts can read it.</param>
    /// <param name="recover">Not used by the client itself, but scripts can read it.</param>
    /// <param name="garrisonRecover">Percentage of its full hit points that an army recovers in addition per second in a garrison.</param>
    public static void CreateArmyDataInfo(uint armyId, int population, float recover, float garrisonRecover)
    {
        var army = GetArmyData(armyId);
        army.population = population;
        army.recover = recover;
        army.garrisonRecover = garrisonRecover;
        army.combatUnitMeshs = [];
    }

    /// <summary>Sets the voices of an army: when it has recovered, when it is badly injured, and when it is destroyed.</summary>
    public static void CreateArmyDataSound(uint armyId, string? well, string? injury, string? dead)
    {
        var army = GetArmyData(armyId);
        army.sdTroopWell = well ?? "";
        army.sdTroopInjury = injury ?? "";
        army.sdTroopDead = dead ?? "";
    }

    public static void AddArmyDataCombatUnitMesh(uint armyId, int meshId) => GetArmyData(armyId).combatUnitMeshs.Add(meshId);

    /// <param name="type">An <see cref="EWeaponDataType"/>.</param>
    public static void AddArmyDataWeapon(uint armyId, int type, uint weaponId) =>
        GetArmyData(armyId).AddWeaponData((EWeaponDataType)type, weaponId);

    /// <summary>
    /// Returns the configuration of a building. If it is missing, the scripts are asked to create it. Returns null when they do not.
    /// </summary>
    public static BuildingData? TryGetBuildingData(uint buildingId)
    {
        if (Cache.buildingDatas.TryGetValue(buildingId, out var building)) return building;
        return AskScripts(Cache.buildingDatas, buildingId, LuaMgr.Running?.LuaFuncTryCreateCacheBuildingData);
    }

    /// <summary>Creates the configuration of a building. If there is one already, nothing changes.</summary>
    public static void CreateBuildingData(uint buildingId, string? normalAttackEff, string? damageEff, string? deadEff, int type) =>
        Cache.buildingDatas.TryAdd(buildingId, new()
        {
            id = buildingId, normal_attack_eff = normalAttackEff ?? "", damage_eff = damageEff ?? "", dead_eff = deadEff ?? "", type = type,
        });
}
