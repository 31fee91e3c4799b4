using Trelm.Battle;
using Trelm.Sample.Server.Game;

namespace Trelm.Tests;

/// <summary>
/// Tests that the client shows the war of the sample's server correctly. The real scripts of the sample run here, but without a map and
/// without drawing.
/// </summary>
public sealed class SeenWarTests : ScriptedTest
{
    /// <summary>Id of the player.</summary>
    const uint Player = 100;

    /// <summary>The ids of all armies are below this one.</summary>
    const uint ArmyIdLimit = 100;

    /// <summary>Ids of armies of the player. The depot is a building, which the server treats like an army.</summary>
    const uint Tanks = ArmyId.FirstArmour, Rifles = ArmyId.Rifles, Gunners = ArmyId.Gunners, Depot = ArmyId.Depot;

    /// <summary>Ids of armies of the enemy.</summary>
    const uint RedGuard = ArmyId.RedGuard, Raiders = ArmyId.Raiders;

    /// <summary>Length of a step of the war and of a frame of the client, in seconds.</summary>
    const float StepTime = 0.25f;

    /// <summary>Distance between neighbouring nodes of a row or a column. In these tests, nodes form a square grid.</summary>
    const int NodeDistance = 5;

    /// <summary>After a hit, the client still shows shots and skills for at most this number of seconds.</summary>
    const float LastShotsTime = 8f;

    /// <summary>Seconds of the war that are tested.</summary>
    const float Length = 140f;

    readonly Ground ground = WarTests.Plain();
    readonly War war;

    /// <summary>The hit points of each army, and the number of seconds since the army last lost some.</summary>
    readonly Dictionary<Army, (int Hp, float Seconds)> sinceLastHit = [];

    public SeenWarTests()
    {
        Clock.Stepped = true;
        // The third zoom level is the farthest one at which figures are visible.
        admin.dataCacheComp.zoomLv = 3;
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{root}/sample/scripts/?");

        // The test has no connection and no map, so replace the modules of the scripts that need them.
        Run($$"""
            -- The functions that handle the messages of the server, by the name of the message. Other modules add theirs with Hear().
            local handlers = {}
            package.loaded['Logic.Session'] = { Hear = function(name, handle) handlers[name] = handle end }
            -- The land only knows the sides of the war.
            local land = { sides = {} }
            function handlers.Sides(message)
                for _, side in ipairs(message.list) do land.sides[side.id] = side end
            end
            package.loaded['Logic.Land'] = land
            -- The nodes form a square grid. A search for the node at a position always finds the first node.
            package.loaded['Logic.World'] = {
                Shown = function() return { GetNodeCoord = function() return { x = 0, y = 0 } end } end, NodeAt = function() return 0 end,
                PlaceOf = function(node)
                    local column, row = node % {{ground.Width}}, math.floor(node / {{ground.Width}})
                    return column * {{NodeDistance}}, row * {{NodeDistance}}
                end,
            }
            -- Buildings have no visible sign.
            package.loaded['Logic.BuildingSign'] = { Add = function(fighter) fighter:InitHeadBar(nil, nil) end }
            local Armies, Buildings, Codec = require 'Logic.Armies', require 'Logic.Buildings', require 'Logic.Net.Codec'
            require 'Logic.War'
            -- The scripts need a time of the server, but any time will do.
            require 'Logic.ServerTime'.Set(1700000000, 0)
            luaEntityAdminInst = {
                DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil', DataConfigUtil = require 'Logic.Config.DataConfigUtil',
                SelfPlayerDataUtil = { GetSelfPlayerId = function() return {{Player}} end },
                ClientMsgUtil = { TrigCSharpTroopDeadNotify = Armies.OnTroopDead },
            }
            -- The client calls this function for each message. It counts bytes from 0, and Lua from 1.
            luaProtocalDataMgr = { HandleMsg = function()
                local name, values = Codec.Decode(LuaProtocalData.datas, LuaProtocalData.offset + 1)
                if handlers[name] then handlers[name](values) end
            end }
            function Step(delta)
                Armies.Step(delta)
                Buildings.Step()
            end
            """);

        // The client receives all messages of the war. The 0 in front of each message means that it is not compressed.
        war = new(ground, Player, "Anna");
        war.Watcher = message => admin.luaMgr.HandleMsg([0, .. message.ToArray()]);
        war.Describe();
    }

    /// <summary>Runs one step of the war, and then one frame of the client.</summary>
    /// <param name="check">Runs after the step of the war. The client has received its messages, but does not show them yet.</param>
    void Step(Action? check = null)
    {
        war.Step(StepTime);
        check?.Invoke();
        GameLoop.Step(StepTime);
        admin.luaMgr.luaState!.Globals.Get<LuaFunction>("Step").Call(StepTime);
        admin.Update(StepTime);
    }

    [Fact]
    public void Figures_have_the_hit_points_that_the_server_reports()
    {
        // In each step of the war, compare all armies that the client shows.
        for (var time = 0f; time < Length; time += StepTime) Step(check: () =>
        {
            for (uint id = 1; id < ArmyIdLimit; id++)
                if (war.ArmyOf(id) is { } army && MapUnitUtil.GetUnit(army.Side.Id, id) is not null) Compare(army);
        });

        // The player sees a loss of hit points only when the shot hits. So Compare() checks the visible hit points of an army only when the
        // last hit was long ago. Make sure that this was the case for at least one damaged army.
        Assert.Contains(sinceLastHit, static army => !army.Key.IsWhole && army.Value.Seconds > LastShotsTime);
    }

    [Fact]
    public void Army_appears_at_its_current_node_when_its_march_was_not_drawn()
    {
        // Send the army to a node in the same row, six columns farther.
        Step();
        var army = war.ArmyOf(Tanks)!;
        war.March(army, army.Home + 6);

        // The client draws nothing while the army marches.
        for (var time = 0f; time < 10f; time += StepTime) war.Step(StepTime);
        Step();
        Assert.NotEqual(army.Home, army.Node);
        Assert.Equal(PlaceOf(army.Node), MapUnitUtil.GetUnit(Player, Tanks)!.GetPos());
    }

    [Fact]
    public void Army_is_shown_when_its_death_and_its_return_arrive_in_the_same_frame()
    {
        // Show the first minute of the war. Then the client draws nothing for 100 seconds, in which armies are destroyed and return.
        for (var time = 0f; time < 60f; time += StepTime) Step();
        for (var time = 0f; time < 100f; time += StepTime) war.Step(StepTime);

        // In each step, the scripts run after the client's frame. So the client needs a second step to react to what they have changed.
        for (var i = 0; i < 2; i++) Step();

        // The client shows all armies that exist on the server.
        for (uint id = 1; id < ArmyIdLimit; id++)
            if (war.ArmyOf(id) is { } army) Assert.NotNull(MapUnitUtil.GetUnit(army.Side.Id, id));
    }

    [Fact]
    public void Army_that_is_shown_again_lacks_the_hit_points_of_its_dead_figures()
    {
        Step();
        var army = war.ArmyOf(Rifles)!;

        // Two figures die, and then the server describes the whole army again.
        army.Hp[0] = 0;
        army.Hp[1] = 0;
        war.Describe();

        // The dead figures no longer add to the army's hit points. The greatest possible number of hit points still includes them.
        var troop = MapUnitUtil.GetUnit(Player, Rifles)!.GetBindedTroop()!;
        Assert.Equal((army.Hp.Sum(), army.Hp.Length * army.Kind.Hp), (troop.TroopCurHp, troop.TroopMaxHp));
    }

    [Fact]
    public void Building_leaves_the_battle_when_its_attacker_retreats()
    {
        Step();

        // The raiders attack the depot. Wait until it has been damaged, but no longer than the tested war lasts (Length). The client then
        // shows that the depot is in a battle.
        war.Attack(war.ArmyOf(Raiders)!, war.ArmyOf(Depot)!);
        for (var time = 0f; time < Length && war.ArmyOf(Depot)!.IsWhole; time += StepTime) Step();
        var shown = MapUnitUtil.GetUnit(Player, Depot)!;
        Assert.True(shown.IsBattle);

        // The battle ends at once, not only when the attacker has arrived at home.
        war.Retreat(war.ArmyOf(Raiders)!);
        Assert.False(shown.IsBattle);
    }

    [Fact]
    public void Tanks_that_fight_after_a_march_stand_in_formation()
    {
        // The Red Guard, an army of tanks, marches to a fight, as the war plan orders. The tanks then have some seconds to reach their
        // places.
        const float RegroupingTime = 6f;
        var foughtTime = 0f;
        for (var time = 0f; time < Length && foughtTime < RegroupingTime; time += StepTime)
        {
            Step();
            if (war.ArmyOf(RedGuard)!.State == ArmyState.Fighting) foughtTime += StepTime;
        }

        // Each tank is at most half a unit away from its place in the formation.
        var troop = MapUnitUtil.GetUnit(Theatre.Red.Id, RedGuard)!.GetCombatTroop()!;
        Assert.NotEmpty(troop.m_units!);
        Assert.All(troop.m_units!, tank =>
        {
            var placeInFormation = troop.GetPosition() + tank.GetOffsetPosInTroop();
            Assert.InRange(Vector3.Distance(placeInFormation, tank.position), 0f, 0.5f);
        });
    }

    [Fact]
    public void Guns_unfold_at_their_own_place_while_another_map_is_shown()
    {
        // The guns march until the raiders are in range. Then they halt and unfold to fire.
        Step();
        var guns = war.ArmyOf(Gunners)!;
        war.Attack(guns, war.ArmyOf(Raiders)!);
        for (var time = 0f; time < Length && guns.State != ArmyState.Fighting; time += StepTime) Step();
        Step();

        // The guns must be at the node that the server has reported. The scripts must not search for the node at the position of the guns,
        // because this fails while another map is shown. In these tests, such a search always returns the first node, so the guns would be
        // there.
        Assert.Equal(PlaceOf(guns.Node), MapUnitUtil.GetUnit(Player, Gunners)!.GetPos());
    }

    [Fact]
    public void Unfolded_guns_and_ruins_are_shown_again_after_leaving_the_map()
    {
        Step();
        var (guns, raiders, depot) = (war.ArmyOf(Gunners)!, war.ArmyOf(Raiders)!, war.ArmyOf(Depot)!);

        // The depot has one hit point left, so the first hit of the raiders destroys it. The guns unfold to fire at the raiders.
        depot.Hp[0] = 1;
        war.Attack(raiders, depot);
        war.Attack(guns, raiders);
        for (var time = 0f; time < Length && (depot.IsPresent || !AreGunsWaitingUnfolded()); time += StepTime)
        {
            Step();
            // When the depot is destroyed and the guns have unfolded, kill the raiders. Now the guns have no target. They wait, but do not
            // fold up.
            if (!depot.IsPresent && guns.IsReady) Array.Clear(raiders.Hp);
        }
        Assert.Equal((false, ArmyState.Waiting), (depot.IsPresent, guns.State));

        // The player leaves the map, which removes all units.
        Run("require 'Logic.War'.Clear()");
        Assert.Null(MapUnitUtil.GetUnit(Player, Depot));

        // The player returns, so the server describes the whole war again. The depot is still a ruin, and no gun is folded up.
        war.Describe();
        Step();
        Assert.False(MapUnitUtil.GetUnit(Player, Depot)!._bindedCombatBuilding!.IsAlive);
        var shownGuns = MapUnitUtil.GetUnit(Player, Gunners)!.GetCombatTroop()!.m_units!;
        Assert.All(shownGuns, static gun => Assert.False(gun.animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close)));

        bool AreGunsWaitingUnfolded() => guns is { IsReady: true, State: ArmyState.Waiting };
    }

    [Fact]
    public void Missing_row_of_a_table_is_logged_only_once()
    {
        // These tests load no models, so the log already contains errors about missing figures.
        Errors.Clear();

        // A weapon with the id 99 does not exist. In a battle, the client can look for the same weapon many times.
        for (var shots = 0; shots < 3; shots++) Assert.Null(DataCacheUtil.TryGetWeaponData(99));
        Assert.Contains("GameData.Weapons has no '99'.", Assert.Single(Errors));
    }

    /// <summary>Returns the position at which the client shows an army that stands at the node.</summary>
    Vector3 PlaceOf(int node) => new(node % ground.Width * NodeDistance, 0f, node / ground.Width * NodeDistance);

    /// <summary>
    /// Compares the hit points of the figures with those on the server. The logical hit points have to match at once. Those that players
    /// see have to match when the last shots have been shown.
    /// </summary>
    void Compare(Army army)
    {
        var before = sinceLastHit.GetValueOrDefault(army);
        var troopHp = army.Hp.Sum();
        var seconds = troopHp < before.Hp ? 0f : before.Seconds + StepTime;
        sinceLastHit[army] = (troopHp, seconds);
        var areShotsShown = seconds > LastShotsTime;
        for (var i = 0; i < army.Hp.Length; i++)
        {
            // The client may keep a dead figure until the last shots have been shown.
            if (army.Hp[i] == 0 && !areShotsShown) continue;

            // The client numbers figures from 1, and gives a building the number 0.
            var number = army.Kind.Arm == Arm.Building ? 0 : (uint)i + 1;
            var figure = MapUnitUtil.GetInstancedCombatById(army.Side.Id, army.Id, number);
            var hp = (areShotsShown ? figure?.UIHp : figure?.LogicHp) ?? 0;
            Assert.Equal($"{army.Name} {i + 1}: {army.Hp[i]}", $"{army.Name} {i + 1}: {hp}");
        }
    }
}
