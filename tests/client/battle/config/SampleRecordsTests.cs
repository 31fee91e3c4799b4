using System.Collections;
using System.Reflection;
using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>The sample's own scripts answer for every record that they name.</summary>
public sealed class SampleRecordsTests : ScriptedTest
{
    public SampleRecordsTests()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");
        Run("""
            luaEntityAdminInst = {
                DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil',
                DataConfigUtil = require 'Logic.Config.DataConfigUtil',
            }
            luaEntityAdminInst.DataConfigCacheUtil.BringHurtPoints()
            """);
    }

    [Fact]
    public void Every_army_has_figures_and_weapons_and_all_effects_exist()
    {
        foreach (var id in Ids("Armies"))
        {
            var army = DataCacheUtil.TryGetArmyData((uint)id)!;
            Assert.NotEmpty(army.combatUnitMeshs);
            foreach (var weapon in army.weaponDatas.Values) AssertEffects(DataCacheUtil.TryGetWeaponData(weapon)!);
            foreach (var mesh in army.combatUnitMeshs) AssertMesh(DataCacheUtil.InitMeshData(mesh, Color.White)!);
        }
        foreach (var id in Ids("Buildings"))
        {
            Assert.NotNull(DataCacheUtil.TryGetBuildingData((uint)id));
            Assert.NotEmpty(DataCacheUtil.GetCacheBuildingHurtPoints(id)!);
        }
        foreach (var figure in Ids("Skills").SelectMany(id => DataCacheUtil.TryGetOfficerSkillData((uint)id)!.MeshData.Values))
        {
            // some only bring an effect
            if (figure.ArmyMesh != 0) Assert.NotNull(DataCacheUtil.InitMeshData(figure.ArmyMesh, Color.White)!.MeshNames);
            AssertEffects(figure.weaponData);
        }
    }

    int[] Ids(string table) => Run<int[]>($"local ids = {{}} for id in pairs(require 'GameData.{table}') do ids[#ids + 1] = id end return ids");

    static void AssertMesh(CombatUnitDataProxy mesh)
    {
        Assert.DoesNotContain("", mesh.MeshNames!);
        Assert.NotEmpty(mesh.animations!);
        Assert.All(mesh.DummyPointDatas!.Values, point => Assert.NotEqual(-1, point.instanceIndex));
        Assert.All(mesh.attachCombatUnitDatas ?? [], crew => Assert.True(mesh.DummyPointDatas!.ContainsKey(crew.dummyPointSlot)));
        if (mesh.AttachedTruckArmyId != 0) Assert.NotNull(DataCacheUtil.TryGetArmyData(mesh.AttachedTruckArmyId));
        AssertEffects(mesh);
    }

    static void AssertEffects(object record)
    {
        foreach (var field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance).Where(field => field.Name.Contains("Fx") || field.Name.EndsWith("ResId")))
            foreach (var id in field.GetValue(record) switch { string one => [one], IDictionary map => map.Values.Cast<string>(), IEnumerable<string> list => list, _ => [] })
                if (id.Length > 0) Assert.True(DataCacheUtil.GetResourceProxy(id)!.resPath.Length > 0, $"{field.Name} names '{id}', which is no resource.");
    }
}
