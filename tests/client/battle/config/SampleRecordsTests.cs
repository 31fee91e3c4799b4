using System.Collections;
using System.Reflection;
using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Checks that the scripts of the sample provide the configuration for every id in the sample's tables.</summary>
public sealed class SampleRecordsTests : ScriptedTest
{
    /// <summary>Loads the scripts of the sample that provide the configuration.</summary>
    public SampleRecordsTests()
    {
        // Find the folder of the project.
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");
        // The client asks the scripts for each part of the configuration when it needs it. The only exception are the points at which shots
        // hit the buildings: the scripts send all of them in advance, by BringHurtPoints.
        Run("""
            luaEntityAdminInst = {
                DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil',
                DataConfigUtil = require 'Logic.Config.DataConfigUtil',
            }
            luaEntityAdminInst.DataConfigCacheUtil.BringHurtPoints()
            """);
    }

    [Fact]
    public void Armies_buildings_and_skills_are_complete_and_their_effects_exist()
    {
        foreach (var id in GetIds("Armies"))
        {
            var army = DataCacheUtil.TryGetArmyData((uint)id)!;
            Assert.NotEmpty(army.combatUnitMeshs);
            foreach (var weapon in army.weaponDatas.Values) AssertEffects(DataCacheUtil.TryGetWeaponData(weapon)!);
            foreach (var mesh in army.combatUnitMeshs) AssertMesh(DataCacheUtil.InitMeshData(mesh, Color.White)!);
        }
        foreach (var id in GetIds("Buildings"))
        {
            Assert.NotNull(DataCacheUtil.TryGetBuildingData((uint)id));
            Assert.NotEmpty(DataCacheUtil.GetCacheBuildingHurtPoints(id)!);
        }
        foreach (var figure in GetIds("Skills").SelectMany(id => DataCacheUtil.TryGetOfficerSkillData((uint)id)!.MeshData.Values))
        {
            // A figure without a mesh only shows effects.
            if (figure.ArmyMesh != 0) Assert.NotNull(DataCacheUtil.InitMeshData(figure.ArmyMesh, Color.White)!.MeshNames);
            AssertEffects(figure.weaponData);
        }
    }

    /// <summary>Returns all ids in a table of the sample.</summary>
    int[] GetIds(string table) =>
        Run<int[]>($"local ids = {{}} for id in pairs(require 'GameData.{table}') do ids[#ids + 1] = id end return ids");

    /// <summary>Checks that a mesh has parts and clips, and that everything to which its configuration refers exists.</summary>
    static void AssertMesh(CombatUnitDataProxy mesh)
    {
        Assert.DoesNotContain("", mesh.MeshNames!);
        Assert.NotEmpty(mesh.animations!);
        // Each point belongs to a part of the mesh. instanceIndex is the index of this part, or -1 if the mesh has no such part.
        Assert.All(mesh.DummyPointDatas!.Values, point => Assert.NotEqual(-1, point.instanceIndex));
        Assert.All(mesh.attachCombatUnitDatas ?? [], crew => Assert.True(mesh.DummyPointDatas!.ContainsKey(crew.dummyPointSlot)));
        if (mesh.AttachedTruckArmyId != 0) Assert.NotNull(DataCacheUtil.TryGetArmyData(mesh.AttachedTruckArmyId));
        AssertEffects(mesh);
    }

    /// <summary>Checks all fields of a record that contain the resource ids of effects.</summary>
    static void AssertEffects(object record)
    {
        foreach (var field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            var isEffect = field.Name.Contains("Fx") || field.Name.EndsWith("ResId");
            if (!isEffect) continue;
            IEnumerable<string> resIds = field.GetValue(record) switch
            {
                string single => [single],
                IDictionary byGround => byGround.Values.Cast<string>(),
                IEnumerable<string> list => list,
                _ => [],
            };
            foreach (var resId in resIds.Where(static resId => resId.Length > 0))
            {
                var exists = DataCacheUtil.GetResourceProxy(resId)!.resPath.Length > 0;
                Assert.True(exists, $"{field.Name} refers to the resource '{resId}', which does not exist. Add it to Resources.lua.");
            }
        }
    }
}
