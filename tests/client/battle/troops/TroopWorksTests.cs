using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>What stands around troops, as it is seen.</summary>
public sealed class TroopWorksTests : BattleFixture
{
    [Theory]
    [InlineData(Own, 0.42f)]
    [InlineData(Foe, 0.97f)]
    public void The_reach_of_chosen_guns_is_shown_around_them(uint owner, float red)
    {
        AddTemplate(BattleConst.StrFxArtilleryAttackRange, "Ring").Transform.Find("Ring")!.Object.Add<MeshRenderer>();
        var army = AddArmy(owner, Guns, 1, default);
        var reach = army._bindedCombatTroop!.artilleryAttackRange = new();
        reach.Init(army._bindedCombatTroop, 5f);
        var ring = Assert.Single(Scenes.FindAll<MeshRenderer>(includeInactive: true));
        Pass(0.05f, army);
        Assert.False(ring.Object.ActiveInHierarchy);
        army.isArmySelected = true;
        army.SetObjPos(Vector3.UnitX);
        Pass(0.05f, army);
        Assert.Equal((true, new(1f, 0.1f, 0f)), (ring.Object.ActiveInHierarchy, ring.Transform.Position));
        PropertyBlock shown = new();
        ring.GetBlock(shown);
        Assert.Equal(red, shown.GetColor(MapShader.TintColor).R);
    }

    [Fact]
    public void An_emplacement_rises_as_long_as_the_work_takes()
    {
        const string Rising = "Building_Emplacement_01_Idle";
        AddTemplate("Pb_Building_Emplacement_01", "Board").Transform.Find("Board")!.Object.Add<Animation>(static board => board.Clips = [new AnimationClip { Name = Rising }]);
        AddArmy(Own, Guns, 1, default)._bindedCombatTroop!.artilleryEntrenchment!.CreateArtilleryBoard(6.8f);
        Assert.Equal(0.5f, Scenes.Find<Animation>()![Rising]!.Speed);
    }

    [Fact]
    public void A_bunker_stands_and_gets_dirty_when_it_is_hit_often()
    {
        const string Up = "FX_An_Building_SoldierFortress_Up", Clean = "Pb_Building_SoldierFortress_01", Dirty = "Pb_Building_SoldierFortress_02";
        AddTemplate("Pb_Building_SoldierFortress_All", Clean, Dirty).Add<Animation>(static bunker => bunker.Clips = [new AnimationClip { Name = Up, Length = 2f }]);
        var troop = AddArmy(Own, Soldiers, 1, default)._bindedCombatTroop!;
        troop.ChangeStateToBunkerIdle();
        Assert.Equal(2f, Scenes.Find<Animation>()![Up]!.Time);
        Assert.Equal((true, false), Seen());
        for (var hit = 0; hit < 51; hit++) troop.AddTroopLeaderHP(-1, showNum: false);
        Assert.Equal((false, true), Seen());

        static (bool, bool) Seen() => (Scenes.FindObject(Clean)?.ActiveSelf ?? false, Scenes.FindObject(Dirty)?.ActiveSelf ?? false);
    }

    GameObject AddTemplate(string id, params string[] parts)
    {
        var template = GameObject.Template(id);
        foreach (var part in parts) GameObject.Template(part).Transform.SetParent(template.Transform, keepWorld: false);
        AddTemplate(id, template);
        return template;
    }
}
