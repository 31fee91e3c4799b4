using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The objects around a troop: the ring that shows the range of guns, the emplacement and the bunker.</summary>
public sealed class TroopWorksTests : BattleFixture
{
    [Theory]
    [InlineData(Own, 0.42f)]    // The ring is grey.
    [InlineData(Foe, 0.97f)]    // The ring is red.
    public void Ring_shows_the_range_of_selected_guns_in_the_colour_of_their_owner(uint owner, float red)
    {
        AddTemplate(BattleConst.StrFxArtilleryAttackRange, "Ring").Transform.Find("Ring")!.Object.Add<MeshRenderer>();
        var army = AddArmy(owner, Guns, count: 1);
        ArtilleryAttackRange attackRange = new();
        army._bindedCombatTroop!.artilleryAttackRange = attackRange;
        attackRange.Init(army._bindedCombatTroop, radius: 5f);
        var ring = Assert.Single(Scenes.FindAll<MeshRenderer>(includeInactive: true));
        Pass(0.05f, army);
        Assert.False(ring.Object.ActiveInHierarchy);

        // The ring appears when the army is selected, and follows it.
        army.isArmySelected = true;
        army.SetObjPos(Vector3.UnitX);
        Pass(0.05f, army);
        Assert.True(ring.Object.ActiveInHierarchy);
        Assert.Equal(Vector3.UnitX + BattleConst.Vec3ArtilleryARPos, ring.Transform.Position);
        PropertyBlock shown = new();
        ring.GetBlock(shown);
        Assert.Equal(red, shown.GetColor(MapShader.TintColor).R);
        MapUnitUtil.RemoveUnitFromLua(owner, DefaultArmyId);
        // The pool moves unused objects far away.
        Assert.True(ring.Transform.Position.Length() > 1000f);
    }

    [Fact]
    public void Emplacement_is_built_around_guns_and_removed_when_they_leave()
    {
        const string Model = "Pb_Building_Emplacement_01", Work = "FX_Artillery_Building";
        const string Rising = "Building_Emplacement_01_Idle", Falling = "Building_Emplacement_01_Down";
        AddTemplate(Model, "Board").Transform.Find("Board")!.Object.Add<Animation>(static animation =>
            animation.Clips = [new AnimationClip { Name = Rising, Length = 3.4f }, new AnimationClip { Name = Falling, Length = 2f }]);
        foreach (var effect in (string[])[Work, Work + "_over", Work + "_down"]) AddTemplate(effect);
        // The script adds 1 for each emplacement that is built, and 10 for each that is removed.
        Admin.luaMgr.Open().RunText("""
            heard = 0
            luaEntityAdminInst = { ClientMsgUtil = {
                TrigEvtArtilleryEntrenchment = function(place, isCreated) heard = heard + (isCreated and 1 or 10) end
            } }
            """);
        var army = AddArmy(Own, Guns, count: 2);
        var troop = army._bindedCombatTroop!;
        troop.ChangeStateToEntrenchment(inTimeRemaining: 6.8f, inTimeTotal: 6.8f, inIsCreate: false);
        // The guns first roll to their places, and the emplacement rises in the rest of the 6.8 seconds. The animation takes 3.4 seconds at
        // normal speed. At half the speed it would take all of the 6.8 seconds, so it must be a little faster than that.
        Assert.Equal($"{Model} {Work}", GetVisibleObjectsAfter(3f));
        Assert.InRange(Scenes.Find<Animation>()![Rising]!.Speed, 0.51f, 0.8f);
        Assert.Equal($"{Model} {Work}_over", GetVisibleObjectsAfter(5f));

        // The model is hidden while the troop is in a garrison.
        army.SetState(EArmyState.Garrison, isBattle: false);
        Assert.Equal($"{Work}_over", GetVisibleObjectsAfter(0.1f));
        army.SetState(EArmyState.Move, isBattle: false);
        Assert.Equal($"{Model} {Work}_over", GetVisibleObjectsAfter(0.1f));

        // When the troop leaves, the model sinks into the ground for two seconds.
        troop.ChangeStateToMove([AnyNode], inIsStart: true);
        Assert.Equal($"{Model} {Work}_over {Work}_down", GetVisibleObjectsAfter(1f));
        Assert.True(Scenes.Find<Animation>()!.IsPlayingClip(Falling));
        Assert.Equal($"{Work}_over {Work}_down", GetVisibleObjectsAfter(2f));
        Assert.Equal(1 + 10, Admin.luaMgr.luaState!.Globals.Get<int>("heard"));

        string GetVisibleObjectsAfter(float seconds)
        {
            Pass(seconds, army);
            string[] resIds = [Model, Work, Work + "_over", Work + "_down"];
            return string.Join(' ', resIds.Where(static resId => Scenes.FindObject($"{resId}(Clone)") is { ActiveInHierarchy: true }));
        }
    }

    [Fact]
    public void Emplacement_that_was_finished_earlier_appears_complete()
    {
        const string Rising = "Building_Emplacement_01_Idle";
        const float RisingTime = 3.4f;
        AddTemplate("Pb_Building_Emplacement_01", "Board").Transform.Find("Board")!.Object.Add<Animation>(
            static animation => animation.Clips = [new AnimationClip { Name = Rising, Length = RisingTime }]);
        var army = AddArmy(Own, Guns, count: 2);
        // No time remains, so the emplacement was finished earlier. The total time has no influence.
        army._bindedCombatTroop!.ChangeStateToEntrenchment(inTimeRemaining: 0f, inTimeTotal: 6.8f, inIsCreate: true);
        // The emplacement appears within a few frames. Its animation is at the end, and the guns are in their places.
        for (var frames = 0; frames < 9 && Scenes.Find<Animation>() is null; frames++) Pass(0.05f, army);
        Assert.Equal(RisingTime, Scenes.Find<Animation>()![Rising]!.Time);
        Assert.All(Figures(army), figure => Assert.Contains(figure.position, BattleConst.Vec3ArtilleryEmbattle));

        // When the troop is removed, the emplacement disappears after a while.
        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        Pass(3f);
        Assert.Null(Scenes.Find<Animation>());
    }

    [Fact]
    public void Bunker_is_damaged_by_hits_and_removed_when_its_troop_leaves()
    {
        const string Model = "Pb_Building_SoldierFortress_All", Dust = "FX_SoldierFortres_Building_Up";
        const string Clean = "Pb_Building_SoldierFortress_01", Damaged = "Pb_Building_SoldierFortress_02";
        const string Up = "FX_An_Building_SoldierFortress_Up", Down = "FX_An_Building_SoldierFortress_Down";
        AddTemplate(Model, Clean, Damaged).Add<Animation>(static animation =>
            animation.Clips = [new AnimationClip { Name = Up, Length = 2f }, new AnimationClip { Name = Down, Length = 1f }]);
        var army = AddArmy(Own, Soldiers, count: 1);
        var troop = army._bindedCombatTroop!;
        // The bunker exists already, so it appears at the end of its rising animation.
        troop.ChangeStateToBunkerIdle();
        Assert.Equal((2f, Clean), (Scenes.Find<Animation>()![Up]!.Time, GetVisiblePart()));
        // The bunker looks damaged after more than 50 hits.
        for (var hit = 0; hit < 51; hit++) troop.AddTroopLeaderHP(-1, showNum: false);
        Assert.Equal(Damaged, GetVisiblePart());

        // The bunker is hidden while the camera is far away. When the camera returns, the bunker is still damaged. It does not rise again:
        // its animation is at the end at once.
        Admin.dataCacheComp.zoomLv = 4;
        Assert.Equal("", GetVisiblePart());
        Admin.dataCacheComp.zoomLv = 1;
        Assert.Equal(Damaged, GetVisiblePart());
        Assert.Equal(2f, Scenes.Find<Animation>()![Up]!.Time);
        troop.ChangeStateToIdle();
        Assert.Equal("", GetVisiblePart());

        // The next bunker reuses the model, which must look undamaged again. It plays its last animation when the troop leaves it.
        troop.ChangeStateToBunkerIdle();
        Assert.Equal(Clean, GetVisiblePart());
        troop.ChangeStateToBunkerOut();
        Assert.Equal(Clean, GetVisiblePart());
        Assert.True(Scenes.Find<Animation>()!.IsPlayingClip(Down));
        Pass(3f, army);
        Assert.Equal("", GetVisiblePart());

        // A bunker that the troop builds raises dust.
        AddTemplate(Dust);
        troop.ChangeStateToBunkerIn();
        Assert.Equal(Clean, GetVisiblePart());
        Assert.NotNull(Scenes.FindObject($"{Dust}(Clone)"));
        MapUnitUtil.RemoveUnitFromLua(Own, DefaultArmyId);
        Assert.Equal("", GetVisiblePart());

        string GetVisiblePart()
        {
            Pass(0.05f, army);
            return string.Join(", ", ((string[])[Clean, Damaged]).Where(IsVisible));
        }

        // The pool moves unused objects far away, where they do not count as visible.
        static bool IsVisible(string part) =>
            Scenes.FindObject(part) is { ActiveInHierarchy: true } found && found.Transform.Position.Length() < 10f;
    }

    /// <summary>Adds a resource that can be spawned by its id. It has one child object for each of the given names.</summary>
    GameObject AddTemplate(string id, params string[] parts)
    {
        var template = GameObject.Template(id);
        foreach (var part in parts) GameObject.Template(part).Transform.SetParent(template.Transform, keepWorld: false);
        AddTemplate(id, template);
        return template;
    }
}
