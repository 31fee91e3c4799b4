using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Which figures belong to a troop, where they stand, and which of them are drawn.</summary>
public sealed class TroopTests : BattleFixture
{
    [Fact]
    public void Troop_has_the_figures_that_the_server_lists()
    {
        // The army has the figures 1 to 3. In the next list of the server, figure 1 is missing and figure 4 is new. The server gives the
        // hit points only for the first figure of the list, so the others have all of theirs.
        var army = AddArmy(Own, Soldiers, count: 3, new(5f, 0f, 5f));
        army.UpdateCombatTroop(unitLv: 2, [2, 3, 4], serverHps: [50], isBattle: true, recoverTs: 0, mainBaseDoor: default);
        Pass(0.1f, army);
        Assert.Equal([2u, 3u, 4u], Figures(army).Select(figure => figure.id));
        Assert.Equal([50, Hp, Hp], Figures(army).Select(figure => figure.UIHp));
        Assert.Equal(50 + Hp + Hp, army._bindedCombatTroop!.TroopCurHp);

        // No figure has more hit points than a new maximum allows.
        army.SetTroopMaxHp(unitCount: 3, singleHp: 80);
        Assert.Equal([50, 80, 80], Figures(army).Select(static figure => figure.UIHp));

        // No figure overlaps another one in the formation: each has a radius of 0.5, so within a distance of 1 it finds only itself.
        var places = Figures(army).Select(figure => figure.GetOffsetPosInTroop()).ToArray();
        Assert.All(places, place => Assert.Single(places, other => Vector3.Distance(place, other) < 0.99f));

        // The army is in the garrison of the main base, so the new figure 5 comes out of its door.
        Vector3 door = new(9f, 0f, 0f), post = new(40f, 0f, 0f);
        army.SetState(EArmyState.Garrison, isBattle: false);
        SendFigures([2, 3, 4, 5]);

        // Figure 6 appears where a figure of another troop stands, and looks in the same direction. SetUnitBornTransform is valid only for
        // the next update, so figure 7 uses the door again.
        var others = AddArmy(Own, Soldiers, count: 1, post, id: 2);
        Figures(others)[0].RotTo(-Vector3.UnitX);
        army.SetUnitBornTransform(others);
        SendFigures([2, 3, 4, 5, 6]);
        SendFigures([2, 3, 4, 5, 6, 7]);
        var newFigures = Figures(army).Where(static figure => figure.id >= 5).ToArray();
        Assert.Equal([door, post, door], newFigures.Select(static figure => figure.position));
        // A soldier has no turret, so its _turretWorldRot is still the direction in which it has appeared.
        Assert.Equal(Figures(others)[0].rotation, newFigures[1]._turretWorldRot);

        void SendFigures(List<uint> ids) =>
            army.UpdateCombatTroop(unitLv: 2, unitIds: ids, serverHps: null, isBattle: false, recoverTs: 0, mainBaseDoor: door);
    }

    [Fact]
    public void Figures_leave_room_for_a_chest_that_stays_hidden_while_they_live()
    {
        var army = AddArmy(Foe, Tanks, count: 4, new(20f, 0f, 0f));
        GameObject chest = new("chest");
        army.BindMapChest(chest);
        const float ChestRadius = 2f, TankRadius = 0.5f;
        var chestOffset = Vector3.UnitX;
        army.CombatTroopAddRewardBox(chestOffset, ChestRadius);
        army._fwdDir = -Vector3.UnitX;
        // This call places the figures. With -1, it does not use the stored formation of a monster.
        army._bindedCombatTroop!.PostInitUnits(monsterId: -1);
        Assert.All(Figures(army), guard =>
        {
            Assert.InRange(Vector3.Distance(guard.position, army.GetPos() + chestOffset), ChestRadius + TankRadius, 10f);
            // Each figure looks in the direction of the army, but turned by up to 30 degrees.
            Assert.InRange(Maths.Angle(guard.GetForward(), -Vector3.UnitX), 0f, 30.1f);
        });
        Assert.False(chest.ActiveSelf);

        // The chest appears when all figures are dead.
        army.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 0, deathIds: [1, 2, 3, 4]);
        Assert.True(chest.ActiveSelf);
    }

    [Fact]
    public void Troop_leader_grows_to_the_size_that_scripts_set()
    {
        // The scripts set the factor 2, which applies only to the leader. Each size consists of the scales of the figure and its effects.
        var normalSize = (Figure: 1.5f, Effects: 0.5f);
        var leaderSize = (2f * normalSize.Figure, 2f * normalSize.Effects);
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfTanks];
        (mesh.MeshScale, mesh.FxScale) = normalSize;
        var army = AddArmy(Own, Tanks, count: 2);
        foreach (var figure in Figures(army)) figure.CamLv1Scale = 2f;
        Assert.Equal([leaderSize, normalSize], Sizes());

        // The second figure becomes the leader.
        (Figures(army)[0].isTroopLeader, Figures(army)[1].isTroopLeader) = (false, true);
        Assert.Equal([normalSize, leaderSize], Sizes());

        (float, float)[] Sizes()
        {
            // A new leader grows slowly.
            Pass(2f, army);
            return [.. Figures(army).Select(static figure => (MathF.Round(figure.scale.X, 3), MathF.Round(figure.FxScale.X, 3)))];
        }
    }

    [Fact]
    public void Settings_of_an_army_or_building_apply_to_all_its_figures()
    {
        const uint Node = 7, Guild = 8;
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        var now = TimeStampUtil.GetServerTime() / 1000;
        var army = AddArmy(Own, Tanks, count: 2);
        var building = AddBuilding(Own, id: 5);
        foreach (var unit in (BaseUnit[])[army, building])
        {
            unit.SetAreaId(Node);
            unit.SetGuild(Guild);
            unit.SetArmyDataId(Soldiers);
            unit.UpdateRecoverSpeed(5f);
        }

        // The server reports that each figure and the building have half of their hit points now. They recover in the next seconds.
        army.UpdateCombatTroop(unitLv: 3, [1, 2], serverHps: [50, 50], isBattle: false, recoverTs: now, mainBaseDoor: default);
        building.UpdateCombatBuilding(serverHp: 50, recoverTs: now, maxHp: Hp, isBattle: false);
        Pass(3f, army, building);
        Assert.All<InstancedCombatUnit>([.. Figures(army), building._bindedCombatBuilding!], unit =>
        {
            Assert.Equal(
                (Node, Guild, Soldiers, Admin.dataCacheComp.armyDatas[Soldiers]),
                (unit.areaId, unit.GetGuild(), unit.ArmId, unit.ArmyDataProxy));
            // Each second adds 5 % of the full 100 hit points. So after 3 seconds, the 50 hit points have become about 65.
            Assert.InRange(unit.UIHp, 55, 75);
        });
        Assert.All(Figures(army), static figure => Assert.Equal(3, figure.SoldierLevel));
    }

    [Theory]
    [InlineData(1, "1 2 3", "FX_Army_Teleport_Tank")]   // Each tank has its own flash.
    [InlineData(2, "1 2 3", "FX_Army_Teleport_01")]     // There is a single flash for the whole troop.
    [InlineData(3, "1", "")]                            // Only the leader is drawn.
    [InlineData(4, "", "")]                             // No figure is drawn.
    public void Fewer_figures_and_effects_are_drawn_from_a_higher_zoom_level(int level, string drawnFigures, string flash)
    {
        string[] flashes = ["FX_Army_Teleport_Tank", "FX_Army_Teleport_01"];
        foreach (var effect in flashes) AddTemplate(effect, GameObject.Template(effect));
        Admin.dataCacheComp.zoomLv = level;
        var army = AddArmy(Own, Tanks, count: 3);
        var troop = army._bindedCombatTroop!;
        // Enemy troops never get a flash, and the player's own troops get none without showEffect.
        AddArmy(Foe, Tanks, count: 1)._bindedCombatTroop!.Teleport(Vector3.UnitX, showEffect: true);
        troop.Teleport(Vector3.UnitX, showEffect: false);
        Assert.Equal("", Flashes());

        troop.Teleport(default, showEffect: true);
        Assert.Equal((drawnFigures, flash), (DrawnFigures(), Flashes()));
        troop.SetEnableDraw(false);
        Assert.Equal("", DrawnFigures());

        string Flashes() => string.Join(' ', flashes.Where(static effect => Scenes.FindObject($"{effect}(Clone)") is not null));

        string DrawnFigures()
        {
            Pass(0.1f, army);
            return string.Join(' ', Figures(army).Where(static figure => figure.isDraw).Select(static figure => figure.id));
        }
    }

    [Fact]
    public void Army_is_fully_updated_only_while_it_is_in_view()
    {
        // The camera looks down at x = -40.
        AddMainCamera().SetPlace(new(-40f, 30f, 0f), Rotation.Euler(90f, 0f, 0f));
        // Only units on a map can leave the view.
        World2D.InitHexgonMap(width: 64, height: 32, gridInnerRadius: 2.5f);
        new GameObject("world").Add<World2D>().LoadMapInfo(TwoVillages.Make(Folder));
        var army = AddArmy(Own, Soldiers, count: 1, new(40f, 0f, 0f));
        Assert.Equal([false, true, false], new[] { 40f, -40f, 40f }.Select(IsFullyUpdatedAt));

        bool IsFullyUpdatedAt(float x)
        {
            army.SetObjPos(new(x, 0f, 0f));
            Pass(0.1f, army);
            return army.IsUpdatePerformLayer;
        }
    }

    [Fact]
    public void Army_out_of_view_is_updated_in_every_fourth_frame_without_losing_time()
    {
        const float FrameTime = 0.05f;
        // The camera looks at the army, so the soldier is updated in every frame.
        var camera = AddMainCamera();
        var army = AddArmy(Own, Soldiers, count: 1, new(0f, 0f, 20f));
        army.CreateTickGroup();
        var soldier = Figures(army)[0];
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1], PassEightFrames());

        // Deactivate is called when the middle of an army leaves the view. The camera still sees the soldier, so nothing changes yet.
        army.Deactivate();
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1], PassEightFrames());

        // Turn the camera away. From now on, only every fourth frame has an update. The first of these updates may cover fewer than four
        // frames, so let it pass. After that, two of eight frames have an update, and each of these updates covers four frames.
        camera.Rotation = Rotation.Euler(0f, 180f, 0f);
        const int MoreThanFourFrames = 6;
        Pass(MoreThanFourFrames * FrameTime, army);
        var updates = PassEightFrames();
        Assert.Equal((2, 8), (updates.Count(static frames => frames == 4), updates.Sum()));

        // Returns for each of eight frames how many frames the soldier's update has covered, or 0 without an update. Each update adds its
        // time to fReloadingPastTime.
        int[] PassEightFrames() => [.. Enumerable.Range(0, 8).Select(_ =>
        {
            var before = soldier.fReloadingPastTime;
            Pass(FrameTime, army);
            return (int)MathF.Round((soldier.fReloadingPastTime - before) / FrameTime);
        })];
    }

    /// <summary>Adds the main camera, which decides what is in view.</summary>
    static Transform AddMainCamera()
    {
        var cameraObject = new GameObject("camera");
        cameraObject.Add<ObjectActivationZone>();
        var camera = cameraObject.Add<Camera>();
        cameraObject.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
        return cameraObject.Transform;
    }
}
