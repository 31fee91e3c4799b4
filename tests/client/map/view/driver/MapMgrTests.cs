using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

public sealed class MapMgrTests : ScriptedTest
{
    [Fact]
    public void Scripts_can_find_the_root_objects_again()
    {
        var mainLoop = new GameObject("main loop").Transform;
        MapMgr.Instance.Init(mainLoop);
        var root = new GameObject("MapObjRoot").Transform;
        root.SetParent(mainLoop);
        Run("MapMgr.Instance:Init()");
        Assert.Same(root, MapMgr.Instance.MapObjRoot);
    }

    [Fact]
    public void Scripts_can_remove_the_objects_that_a_unit_shows()
    {
        // The army shows a troop on the map, and a reward box.
        var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
        army.CreateArmyCombatTroop(position: default);
        army.CombatTroopAddRewardBox(offset: default, size: 1f);
        admin.luaMgr.luaState!.Globals.Set("army", army);
        Run("MapMgr.Instance:DestroyObj(army)");
        Assert.False(army._bindedCombatTroop!.hasRewardBox);

        // The unit itself still exists until it is recycled.
        army.OnRecycled();
        Assert.Null(army._bindedCombatTroop);
    }
}
