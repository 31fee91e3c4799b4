using Trelm.Battle;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Who belongs to a troop, where he stands and how he is seen.</summary>
public sealed class TroopTests : BattleFixture
{
    [Fact]
    public void The_figures_follow_the_servers_list()
    {
        var army = AddArmy(Own, Soldiers, 3, new(5f, 0f, 5f));
        army.UpdateCombatTroop(2, [2, 3, 4], [50], isBattle: true, 0, default);
        Pass(0.1f, army);
        Assert.Equal([2u, 3u, 4u], Figures(army).Select(figure => figure.id));
        Assert.Equal([50, 100, 100], Figures(army).Select(figure => figure.UIHp));
        Assert.Equal(250, army._bindedCombatTroop!.TroopCurHp);
        army.SetTroopMaxHp(3, 80);
        Assert.Equal([50, 80, 80], Figures(army).Select(static figure => figure.UIHp));
        // each has a place of its own
        var places = Figures(army).Select(figure => figure.GetOffsetPosInTroop()).ToArray();
        Assert.All(places, place => Assert.Single(places, other => Vector3.Distance(place, other) < 0.99f));

        // newcomers step out of the door, or take over where others stood
        Vector3 door = new(9f, 0f, 0f), post = new(40f, 0f, 0f);
        army.SetState(EArmyState.Garrison, isBattle: false);
        army.UpdateCombatTroop(2, [2, 3, 4, 5], null, isBattle: false, 0, door);
        var others = AddArmy(Own, Soldiers, 1, post, id: 2);
        Figures(others)[0].RotTo(-Vector3.UnitX);
        army.SetUnitBornTransform(others);
        foreach (var newcomer in (uint[])[6, 7]) army.UpdateCombatTroop(2, [2, 3, 4, 5, .. Enumerable.Range(6, (int)newcomer - 5).Select(static id => (uint)id)], null, isBattle: false, 0, door);
        Assert.Equal([door, post, door], Figures(army).Skip(3).Select(static figure => figure.position));
        Assert.Equal(Figures(others)[0].rotation, Figures(army)[4]._turretWorldRot);
    }

    [Fact]
    public void Guards_stand_around_their_chest_and_hide_it_as_long_as_they_live()
    {
        var army = AddArmy(Foe, Tanks, 4, new(20f, 0f, 0f));
        GameObject chest = new("chest");
        army.BindMapChest(chest);
        army.CombatTroopAddRewardBox(new(1f, 0f, 0f), 2f);
        army._fwdDir = -Vector3.UnitX;
        army._bindedCombatTroop!.PostInitUnits(monsterId: -1);
        Assert.All(Figures(army), static guard =>
        {
            Assert.InRange(Vector3.Distance(guard.position, new(21f, 0f, 0f)), 2.5f, 10f);
            Assert.InRange(Maths.Angle(guard.GetForward(), -Vector3.UnitX), 0f, 30.1f);
        });
        Assert.False(chest.ActiveSelf);
        army.SetBattleMsgImmediate(0, 0, 0, [1, 2, 3, 4]);
        Assert.True(chest.ActiveSelf);
    }

    [Fact]
    public void Whoever_leads_is_as_large_as_the_scripts_want()
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        (mesh.MeshScale, mesh.FxScale) = (1.5f, 0.5f);
        var army = AddArmy(Own, Tanks, 2, default);
        foreach (var figure in Figures(army)) figure.CamLv1Scale = 2f;
        Assert.Equal([(3f, 1f), (1.5f, 0.5f)], Sizes());
        (Figures(army)[0].isTroopLeader, Figures(army)[1].isTroopLeader) = (false, true);
        Assert.Equal([(1.5f, 0.5f), (3f, 1f)], Sizes());

        (float, float)[] Sizes()
        {
            Pass(2f, army);
            return [.. Figures(army).Select(static figure => (MathF.Round(figure.scale.X, 3), MathF.Round(figure.FxScale.X, 3)))];
        }
    }

    [Fact]
    public void What_the_scripts_say_of_an_army_or_a_building_holds_for_all_in_it()
    {
        const uint Node = 7, Guild = 8;
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        var now = TimeStampUtil.GetServerTime() / 1000;
        var (army, depot) = (AddArmy(Own, Tanks, 2, default), AddBuilding(Own, 5));
        foreach (var unit in (BaseUnit[])[army, depot])
        {
            unit.SetAreaId(Node);
            unit.SetGuild(Guild);
            unit.SetArmyDataId(Soldiers);
            unit.UpdateRecoverSpeed(5f);
        }
        army.UpdateCombatTroop(3, [1, 2], [50, 50], isBattle: false, now, default);
        depot.UpdateCombatBuilding(50, now, Hp, isBattle: false);
        Pass(3f, army, depot);
        Assert.All<InstancedCombatUnit>([.. Figures(army), depot._bindedCombatBuilding!], unit =>
        {
            Assert.Equal((Node, Guild, Soldiers, Admin.dataCacheComp.armyDatas[Soldiers]), (unit.areaId, unit.GetGuild(), unit.ArmId, unit.ArmyDataProxy));
            Assert.InRange(unit.UIHp, 55, 75);
        });
        Assert.All(Figures(army), static figure => Assert.Equal(3, figure.SoldierLevel));
    }

    [Theory]
    [InlineData(1, "1 2 3", "FX_Army_Teleport_Tank")]
    [InlineData(2, "1 2 3", "FX_Army_Teleport_01")]
    [InlineData(3, "1", "")]     // the leader stands for all
    [InlineData(4, "", "")]
    public void The_higher_the_camera_the_less_is_seen_of_a_troop(int level, string drawn, string flash)
    {
        string[] flashes = ["FX_Army_Teleport_Tank", "FX_Army_Teleport_01"];
        foreach (var effect in flashes) AddTemplate(effect, GameObject.Template(effect));
        Admin.dataCacheComp.zoomLv = level;
        var army = AddArmy(Own, Tanks, 3, default);
        var troop = army._bindedCombatTroop!;
        AddArmy(Foe, Tanks, 1, default)._bindedCombatTroop!.Teleport(Vector3.UnitX, showEffect: true);
        troop.Teleport(Vector3.UnitX, showEffect: false);
        Assert.Equal("", Flashes());
        troop.Teleport(default, showEffect: true);
        Assert.Equal((drawn, flash), (Drawn(), Flashes()));
        troop.SetEnableDraw(false);
        Assert.Equal("", Drawn());

        string Flashes() => string.Join(' ', flashes.Where(static effect => Scenes.FindObject($"{effect}(Clone)") is not null));

        string Drawn()
        {
            Pass(0.1f, army);
            return string.Join(' ', Figures(army).Where(static figure => figure.isDraw).Select(static figure => figure.id));
        }
    }

    [Fact]
    public void Armies_wake_where_they_come_into_view()
    {
        AddEye().SetPlace(new(-40f, 30f, 0f), Rotation.Euler(90f, 0f, 0f));
        World2D.InitHexgonMap(64, 32, 2.5f);
        new GameObject("world").Add<World2D>().LoadMapInfo(TwoVillages.Make(Folder));
        var army = AddArmy(Own, Soldiers, 1, new(40f, 0f, 0f));
        Assert.Equal([false, true, false], new[] { 40f, -40f, 40f }.Select(IsAwake));

        bool IsAwake(float x)
        {
            army.SetObjPos(new(x, 0f, 0f));
            Pass(0.1f, army);
            return army.IsUpdatePerformLayer;
        }
    }

    [Fact]
    public void Who_is_out_of_view_is_updated_in_turns_without_losing_time()
    {
        var eye = AddEye();
        var army = AddArmy(Own, Soldiers, 1, new(0f, 0f, 20f));
        army.CreateTickGroup();
        var soldier = Figures(army)[0];
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1], Turns());

        army.Deactivate();
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1], Turns());    // the camera still sees him
        eye.Rotation = Rotation.Euler(0f, 180f, 0f);
        Pass(0.3f, army);   // until his first turn is over
        var turns = Turns();
        Assert.Equal((2, 8), (turns.Count(static turn => turn == 4), turns.Sum()));

        // frames whose time he was told of, in each of eight
        int[] Turns() => [.. Enumerable.Range(0, 8).Select(_ =>
        {
            var before = soldier.fReloadingPastTime;
            Pass(0.05f, army);
            return (int)MathF.Round((soldier.fReloadingPastTime - before) / 0.05f);
        })];
    }

    /// <summary>The main camera, which tells who is in view.</summary>
    static Transform AddEye()
    {
        var eye = new GameObject("eye");
        eye.Add<ObjectActivationZone>();
        var camera = eye.Add<Camera>();
        eye.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
        return eye.Transform;
    }
}
