using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Armies whose configured mesh does not exist.</summary>
public sealed class MissingMeshTests : BattleFixture
{
    [Theory]
    [InlineData("Army 20 can't be seen: there is no mesh 0.")]
    [InlineData("Army 20 can't be seen: there is no mesh 7.", 7)]
    public void Army_without_a_mesh_is_logged_once_and_fights_invisibly(string error, params int[] meshes)
    {
        Admin.dataCacheComp.armyDatas[20] = new() { combatUnitMeshs = [.. meshes] };
        for (var use = 0; use < 2; use++)
        {
            var army = AddArmy(Own, 20, 3, default);
            StartFight(army, AddArmy(Foe, Tanks, 1, new(0f, 0f, 8f)));
            Pass(0.5f, army);
            Assert.Equal(3, Figures(army).Count);
            MapUnitUtil.RemoveUnitFromLua(Own, 1);
        }
        Assert.Contains(error, Assert.Single(Errors), StringComparison.Ordinal);
    }
}
