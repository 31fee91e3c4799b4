using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Configuration of armies and buildings.</summary>
public static partial class DataCacheUtil
{
    public static ArmyData? TryGetArmyData(uint armyId)
    {
        if (Cache.armyDatas.TryGetValue(armyId, out var army)) return army;
        return AskScripts(Cache.armyDatas, armyId, LuaMgr.Running?.LuaFuncTryCreateCacheArmyData);
    }

    [NotExposed] public static ArmyData GetArmyData(uint armyId) => GetOrMake(Cache.armyDatas, armyId);

    /// <summary>Creates or updates the record of an army, and clears the list of its meshes.</summary>
    public static void CreateArmyDataInfo(uint armyId, int population, float recover, float garrisonRecover)
    {
        var army = GetArmyData(armyId);
        army.population = population;
        army.recover = recover;
        army.garrisonRecover = garrisonRecover;
        army.combatUnitMeshs = [];
    }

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

    public static BuildingData? TryGetBuildingData(uint buildingId)
    {
        if (Cache.buildingDatas.TryGetValue(buildingId, out var building)) return building;
        return AskScripts(Cache.buildingDatas, buildingId, LuaMgr.Running?.LuaFuncTryCreateCacheBuildingData);
    }

    /// <summary>Creates the record of a building. If there is one already, nothing changes.</summary>
    public static void CreateBuildingData(uint buildingId, string? normalAttackEff, string? damageEff, string? deadEff, int type) =>
        Cache.buildingDatas.TryAdd(buildingId, new()
        {
            id = buildingId, normal_attack_eff = normalAttackEff ?? "", damage_eff = damageEff ?? "", dead_eff = deadEff ?? "", type = type,
        });
}
