using Trelm.Battle;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>The sample's war as its scripts let the client show it, without a map or pictures.</summary>
public sealed class SeenWarTests : ScriptedTest
{
    const uint Player = 100, MostArmies = 100;
    const float StepTime = 0.25f, LastShots = 8f, Length = 140f;

    readonly Ground ground = WarTests.Plain();
    readonly War war;

    /// <summary>The hit points of each army, and since when they haven't fallen.</summary>
    readonly Dictionary<Army, (int Hp, float Seconds)> calm = [];

    public SeenWarTests()
    {
        Clock.Stepped = true;
        admin.dataCacheComp.zoomLv = 3;
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");
        Run($$"""
            local hearing, land = {}, { sides = {} }
            function hearing.Sides(message)
                for _, side in ipairs(message.list) do land.sides[side.id] = side end
            end
            package.loaded['Logic.Session'] = { Hear = function(name, handle) hearing[name] = handle end }
            package.loaded['Logic.Land'] = land
            package.loaded['Logic.World'] = {
                Shown = function() return { GetNodeCoord = function() return { x = 0, y = 0 } end } end, NodeAt = function() return 0 end,
                PlaceOf = function(node) return node % {{ground.Width}} * 5, math.floor(node / {{ground.Width}}) * 5 end,
            }
            package.loaded['Logic.BuildingSign'] = { Add = function(fighter) fighter:InitHeadBar(nil, nil) end }
            local Armies, Buildings, Codec = require 'Logic.Armies', require 'Logic.Buildings', require 'Logic.Net.Codec'
            require 'Logic.War'
            require 'Logic.ServerTime'.Set(1700000000, 0)
            luaEntityAdminInst = {
                DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil', DataConfigUtil = require 'Logic.Config.DataConfigUtil',
                SelfPlayerDataUtil = { GetSelfPlayerId = function() return {{Player}} end },
                ClientMsgUtil = { TrigCSharpTroopDeadNotify = Armies.OnTroopDead },
            }
            luaProtocalDataMgr = { HandleMsg = function()
                local name, values = Codec.Decode(LuaProtocalData.datas, LuaProtocalData.offset + 1)
                if hearing[name] then hearing[name](values) end
            end }
            function Step(delta)
                Armies.Step(delta)
                Buildings.Step()
            end
            """);
        war = new(ground, Player, "Anna");
        war.Watcher = message => admin.luaMgr.HandleMsg([0, .. message.ToArray()]);
        war.Describe();
    }

    /// <param name="check">Runs once the server has told what happened, before anybody acts it out.</param>
    void Step(Action? check = null)
    {
        war.Step(StepTime);
        check?.Invoke();
        GameLoop.Step(StepTime);
        admin.luaMgr.luaState!.Globals.Get<LuaFunction>("Step").Call(StepTime);
        admin.Update(StepTime);
    }

    [Fact]
    public void The_figures_show_what_the_server_says()
    {
        for (var time = 0f; time < Length; time += StepTime) Step(() =>
        {
            for (uint id = 1; id < MostArmies; id++)
                if (war.ArmyOf(id) is { } army && MapUnitUtil.GetUnit(army.Side.Id, id) is not null) Compare(army);
        });
        Assert.Contains(calm, static army => !army.Key.IsWhole && army.Value.Seconds > LastShots);
    }

    [Fact]
    public void Who_hears_late_of_a_march_sees_the_army_where_it_is()
    {
        const uint Armour = 1;
        Step();
        war.March(war.ArmyOf(Armour)!, war.ArmyOf(Armour)!.Home + 6);
        // nothing is drawn meanwhile
        for (var time = 0f; time < 10f; time += StepTime) war.Step(StepTime);
        Step();
        var (column, row) = (war.ArmyOf(Armour)!.Node % ground.Width, war.ArmyOf(Armour)!.Node / ground.Width);
        Assert.NotEqual(war.ArmyOf(Armour)!.Home, war.ArmyOf(Armour)!.Node);
        Assert.Equal(new Vector3(column * 5f, 0f, row * 5f), MapUnitUtil.GetUnit(Player, Armour)!.GetPos());
    }

    [Fact]
    public void Who_hears_of_an_armys_end_and_return_at_once_sees_it()
    {
        for (var time = 0f; time < 60f; time += StepTime) Step();
        // nothing is drawn while it falls and comes back
        for (var time = 0f; time < 100f; time += StepTime) war.Step(StepTime);
        for (var i = 0; i < 2; i++) Step();
        for (uint id = 1; id < MostArmies; id++)
            if (war.ArmyOf(id) is { } army) Assert.NotNull(MapUnitUtil.GetUnit(army.Side.Id, id));
    }

    [Fact]
    public void An_army_that_is_seen_again_still_lacks_who_has_fallen()
    {
        const uint Rifles = 2;
        Step();
        var army = war.ArmyOf(Rifles)!;
        (army.Hp[0], army.Hp[1]) = (0, 0);
        war.Describe();
        var troop = MapUnitUtil.GetUnit(Player, Rifles)!.GetBindedTroop()!;
        Assert.Equal((army.Hp.Sum(), army.Hp.Length * army.Kind.Hp), (troop.TroopCurHp, troop.TroopMaxHp));
    }

    [Fact]
    public void A_building_is_at_peace_once_nobody_attacks_it()
    {
        const uint Depot = 7, Raiders = 23;
        Step();
        war.Attack(war.ArmyOf(Raiders)!, war.ArmyOf(Depot)!);
        for (var time = 0f; time < Length && war.ArmyOf(Depot)!.IsWhole; time += StepTime) Step();
        var shown = MapUnitUtil.GetUnit(Player, Depot)!;
        Assert.True(shown.IsBattle);
        war.Retreat(war.ArmyOf(Raiders)!);
        Assert.False(shown.IsBattle);
    }

    [Fact]
    public void Tanks_that_fight_after_a_march_stand_in_formation()
    {
        const uint Guard = 21;
        const float Regrouping = 6f;
        var fought = 0f;
        for (var time = 0f; time < Length && fought < Regrouping; time += StepTime)
        {
            Step();
            if (war.ArmyOf(Guard)!.State == ArmyState.Fighting) fought += StepTime;
        }
        var troop = MapUnitUtil.GetUnit(Theatre.Red.Id, Guard)!.GetCombatTroop()!;
        Assert.NotEmpty(troop.m_units!);
        Assert.All(troop.m_units!, tank => Assert.InRange(Vector3.Distance(troop.GetPosition() + tank.GetOffsetPosInTroop(), tank.position), 0f, 0.5f));
    }

    [Fact]
    public void Guns_unfold_where_they_are_also_while_another_map_is_shown()
    {
        const uint Gunners = 4, Raiders = 23;
        Step();
        var guns = war.ArmyOf(Gunners)!;
        war.Attack(guns, war.ArmyOf(Raiders)!);
        for (var time = 0f; time < Length && guns.State != ArmyState.Fighting; time += StepTime) Step();
        Step();
        // the world that is asked for a node here knows only its first one
        Assert.Equal(new Vector3(guns.Node % ground.Width * 5f, 0f, guns.Node / ground.Width * 5f), MapUnitUtil.GetUnit(Player, Gunners)!.GetPos());
    }

    [Fact]
    public void Who_comes_back_finds_guns_and_ruins_as_he_left_them()
    {
        const uint Gunners = 4, Depot = 7, Raiders = 23;
        Step();
        var (guns, raiders, depot) = (war.ArmyOf(Gunners)!, war.ArmyOf(Raiders)!, war.ArmyOf(Depot)!);
        depot.Hp[0] = 1;
        war.Attack(raiders, depot);
        war.Attack(guns, raiders);
        for (var time = 0f; time < Length && (depot.IsPresent || guns is not { IsReady: true, State: ArmyState.Waiting }); time += StepTime)
        {
            Step();
            if (!depot.IsPresent && guns.IsReady) Array.Clear(raiders.Hp);
        }
        Assert.Equal((false, ArmyState.Waiting), (depot.IsPresent, guns.State));
        Run("require 'Logic.War'.Clear()");
        Assert.Null(MapUnitUtil.GetUnit(Player, Depot));
        war.Describe();
        Step();
        Assert.False(MapUnitUtil.GetUnit(Player, Depot)!._bindedCombatBuilding!.IsAlive);
        Assert.All(MapUnitUtil.GetUnit(Player, Gunners)!.GetCombatTroop()!.m_units!, static gun => Assert.False(gun.animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close)));
    }

    [Fact]
    public void What_a_table_lacks_is_told_of_once()
    {
        // the armies have no figures here
        Errors.Clear();
        for (var shots = 0; shots < 3; shots++) Assert.Null(DataCacheUtil.TryGetWeaponData(99));
        Assert.Contains("GameData.Weapons has no '99'.", Assert.Single(Errors));
    }

    /// <summary>What the server says is believed at once, and seen once the last shots have fallen.</summary>
    void Compare(Army army)
    {
        var (before, hp) = (calm.GetValueOrDefault(army), army.Hp.Sum());
        var now = calm[army] = (hp, hp < before.Hp ? 0f : before.Seconds + StepTime);
        for (var i = 0; i < army.Hp.Length; i++)
        {
            var figure = MapUnitUtil.GetInstancedCombatById(army.Side.Id, army.Id, army.Kind.Arm == Arm.Building ? 0 : (uint)i + 1);
            var isSeen = now.Seconds > LastShots;
            if (army.Hp[i] > 0 || isSeen) Assert.Equal($"{army.Name} {i + 1}: {army.Hp[i]}", $"{army.Name} {i + 1}: {(isSeen ? figure?.UIHp : figure?.LogicHp) ?? 0}");
        }
    }
}
