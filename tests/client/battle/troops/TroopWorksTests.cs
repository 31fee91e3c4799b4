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
        MapUnitUtil.RemoveUnitFromLua(owner, 1);
        // its pool has put it out of sight
        Assert.True(ring.Transform.Position.Length() > 1000f);
    }

    [Fact]
    public void Guns_build_an_emplacement_and_leave_it()
    {
        const string Board = "Pb_Building_Emplacement_01", Rising = "Building_Emplacement_01_Idle", Falling = "Building_Emplacement_01_Down", Work = "FX_Artillery_Building";
        AddTemplate(Board, "Board").Transform.Find("Board")!.Object.Add<Animation>(static board =>
            board.Clips = [new AnimationClip { Name = Rising, Length = 3.4f }, new AnimationClip { Name = Falling, Length = 2f }]);
        foreach (var effect in (string[])[Work, Work + "_over", Work + "_down"]) AddTemplate(effect);
        Admin.luaMgr.Open().RunText("heard = 0 luaEntityAdminInst = { ClientMsgUtil = { TrigEvtArtilleryEntrenchment = function(place, isCreated) heard = heard + (isCreated and 1 or 10) end } }");
        var army = AddArmy(Own, Guns, 2, default);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToEntrenchment(6.8f, 6.8f, inIsCreate: false);
        // first they roll to their places, and it rises in the time that is left
        Assert.Equal($"{Board} {Work}", Seen(3f));
        Assert.InRange(Scenes.Find<Animation>()![Rising]!.Speed, 0.51f, 0.8f);
        Assert.Equal($"{Board} {Work}_over", Seen(5f));
        army.SetState(EArmyState.Garrison, isBattle: false);
        Assert.Equal($"{Work}_over", Seen(0.1f));
        army.SetState(EArmyState.Move, isBattle: false);
        Assert.Equal($"{Board} {Work}_over", Seen(0.1f));
        troop.ChangeStateToMove([1], inIsStart: true);
        Assert.Equal($"{Board} {Work}_over {Work}_down", Seen(1f));
        Assert.True(Scenes.Find<Animation>()!.IsPlayingClip(Falling));
        Assert.Equal($"{Work}_over {Work}_down", Seen(2f));
        Assert.Equal(11, Admin.luaMgr.luaState!.Globals.Get<int>("heard"));

        string Seen(float seconds)
        {
            Pass(seconds, army);
            return string.Join(' ', ((string[])[Board, Work, Work + "_over", Work + "_down"]).Where(static thing => Scenes.FindObject($"{thing}(Clone)") is { ActiveInHierarchy: true }));
        }
    }

    [Fact]
    public void Who_has_long_been_there_stands_in_his_emplacement_at_once()
    {
        const string Rising = "Building_Emplacement_01_Idle";
        AddTemplate("Pb_Building_Emplacement_01", "Board").Transform.Find("Board")!.Object.Add<Animation>(static board => board.Clips = [new AnimationClip { Name = Rising, Length = 3.4f }]);
        var army = AddArmy(Own, Guns, 2, default);
        army._bindedCombatTroop!.ChangeStateToEntrenchment(0f, 6.8f, inIsCreate: true);
        for (var frames = 0; frames < 9 && Scenes.Find<Animation>() is null; frames++) Pass(0.05f, army);
        Assert.Equal(3.4f, Scenes.Find<Animation>()![Rising]!.Time);
        Assert.All(Figures(army), figure => Assert.Contains(figure.position, BattleConst.Vec3ArtilleryEmbattle));
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Pass(3f);
        Assert.Null(Scenes.Find<Animation>());
    }

    [Fact]
    public void A_bunker_stands_gets_dirty_and_goes()
    {
        const string Model = "Pb_Building_SoldierFortress_All", Up = "FX_An_Building_SoldierFortress_Up", Down = "FX_An_Building_SoldierFortress_Down", Clean = "Pb_Building_SoldierFortress_01", Dirty = "Pb_Building_SoldierFortress_02", Dust = "FX_SoldierFortres_Building_Up";
        AddTemplate(Model, Clean, Dirty).Add<Animation>(static bunker => bunker.Clips = [new AnimationClip { Name = Up, Length = 2f }, new AnimationClip { Name = Down, Length = 1f }]);
        var army = AddArmy(Own, Soldiers, 1, default);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToBunkerIdle();
        Assert.Equal((2f, Clean), (Scenes.Find<Animation>()![Up]!.Time, Seen()));
        for (var hit = 0; hit < 51; hit++) troop.AddTroopLeaderHP(-1, showNum: false);
        Assert.Equal(Dirty, Seen());

        // from afar it isn't seen, and from near it stands again
        Admin.dataCacheComp.zoomLv = 4;
        Assert.Equal("", Seen());
        Admin.dataCacheComp.zoomLv = 1;
        Assert.Equal(Dirty, Seen());
        Assert.Equal(2f, Scenes.Find<Animation>()![Up]!.Time);
        troop.ChangeStateToIdle();
        Assert.Equal("", Seen());
        // the next one takes it over as new, and leaves it with its army
        troop.ChangeStateToBunkerIdle();
        Assert.Equal(Clean, Seen());
        troop.ChangeStateToBunkerOut();
        Assert.Equal(Clean, Seen());
        Assert.True(Scenes.Find<Animation>()!.IsPlayingClip(Down));
        Pass(3f, army);
        Assert.Equal("", Seen());
        // a new one raises dust
        AddTemplate(Dust);
        troop.ChangeStateToBunkerIn();
        Assert.Equal(Clean, Seen());
        Assert.NotNull(Scenes.FindObject($"{Dust}(Clone)"));
        MapUnitUtil.RemoveUnitFromLua(Own, 1);
        Assert.Equal("", Seen());

        string Seen()
        {
            Pass(0.05f, army);
            return string.Join(", ", ((string[])[Clean, Dirty]).Where(static part => Scenes.FindObject(part) is { ActiveInHierarchy: true } seen && seen.Transform.Position.Length() < 10f));
        }
    }

    GameObject AddTemplate(string id, params string[] parts)
    {
        var template = GameObject.Template(id);
        foreach (var part in parts) GameObject.Template(part).Transform.SetParent(template.Transform, keepWorld: false);
        AddTemplate(id, template);
        return template;
    }
}
