using Trelm.Battle;

namespace Trelm.Tests;

public sealed class MapMgrTests : ScriptedTest
{
    [Fact]
    public void Scripts_can_let_a_unit_give_back_what_it_shows()
    {
        var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
        army.CreateArmyCombatTroop(default);
        army.CombatTroopAddRewardBox(default, 1f);
        admin.luaMgr.luaState!.Globals.Set("army", army);
        Run("MapMgr.Instance:DestroyObj(army)");
        Assert.False(army._bindedCombatTroop!.hasRewardBox);
        // it is still a unit, which goes later
        army.OnRecycled();
        Assert.Null(army._bindedCombatTroop);
    }
}
