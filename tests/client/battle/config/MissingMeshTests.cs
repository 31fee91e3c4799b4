using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Armies whose configured mesh does not exist.</summary>
public sealed class MissingMeshTests : BattleFixture
{
    /// <summary>Id of the kind of army that has no mesh.</summary>
    const uint Invisible = 20;

    [Theory]
    [InlineData("Army 20 can't be seen: there is no mesh 0.")]          // The configuration names no mesh.
    [InlineData("Army 20 can't be seen: there is no mesh 7.", 7)]       // The configuration names a mesh that does not exist.
    public void Army_without_a_mesh_is_logged_once_and_fights_invisibly(string error, params int[] meshes)
    {
        Admin.dataCacheComp.armyDatas[Invisible] = new() { combatUnitMeshs = [.. meshes] };
        for (var use = 0; use < 2; use++)
        {
            var army = AddArmy(Own, Invisible, count: 3);
            StartFight(army, AddArmy(Foe, Tanks, count: 1, new(0f, 0f, 8f)));
            Pass(0.5f, army);
            Assert.Equal(3, Figures(army).Count);
            MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        }
        Assert.Contains(error, Assert.Single(Errors), StringComparison.Ordinal);
    }
}
