using Trelm.Battle;
using Trelm.Map;
using Trelm.Sample.Server.Game;
using Trelm.Scripts;

namespace Trelm.Tests;

/// <summary>The sample's war as its scripts let the client show it.</summary>
public sealed class ShownWarTests : BattleFixture
{
    const int MostArmies = 31;
    const float StepTime = 0.1f;

    /// <summary>Seconds after which the last shell has landed.</summary>
    const float LastShot = 12f;

    readonly War war = new(WarTests.Plain(), Own, "Anna");
    readonly Dictionary<uint, float> resting = [];
    readonly LuaFunction hear, step;

    public ShownWarTests()
    {
        World2D.InitHexgonMap(war.Ground.Width, war.Ground.Height, Ground.InnerRadius);
        new GameObject("world").Add<World2D>();
        foreach (var kind in (ArmyKind[])[ArmyKind.Rifles, ArmyKind.Tanks, ArmyKind.FieldGuns, ArmyKind.Howitzers, ArmyKind.Destroyers, ArmyKind.Rockets])
        {
            var type = kind.Arm == Arm.Infantry ? ECombatUnitType.Humanoid : ECombatUnitType.Tank;
            for (var side = Side.Own; side <= Side.Neutral; side++) AddKind(side * 100 + kind.Id, (int)(side * 100 + kind.Id), type, kind.Weapon.Id);
            Admin.dataCacheComp.weaponDatas[kind.Weapon.Id] = new() { id = kind.Weapon.Id, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f };
        }
        var lua = Admin.luaMgr.Open();
        lua.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        lua.RunText("""
            local handlers, Land = {}, { sides = {} }
            package.loaded['Logic.Session'] = { Hear = function(name, call) handlers[name] = call end }
            package.loaded['Logic.Land'] = Land
            package.loaded['Logic.BuildingSign'] = { Add = function(building) building:InitHeadBar(nil, nil) end }
            function handlers.Sides(message)
                for _, side in ipairs(message.list) do Land.sides[side.id] = side end
            end
            local Armies, Buildings, Codec = require 'Logic.Armies', require 'Logic.Buildings', require 'Logic.Net.Codec'
            require 'Logic.War'
            require('Logic.ServerTime').Set(1700000000, 0)
            luaEntityAdminInst = { MapUtil = { SetHexWorld = require('Logic.World').Set }, ClientMsgUtil = { TrigCSharpTroopDeadNotify = Armies.OnTroopDead } }
            function Hear()
                local name, values = Codec.Decode(LuaProtocalData.datas, 1)
                if handlers[name] then handlers[name](values) end
            end
            function Step(delta)
                Armies.Step(delta)
                Buildings.Step()
            end
            """);
        (hear, step) = (lua.RunText<LuaFunction>("return Hear"), lua.RunText<LuaFunction>("return Step"));
        MapMgr.Instance.CreateMapArea();
        war.Watcher = message =>
        {
            LuaProtocalData.datas = message.ToArray();
            hear.Call();
        };
        war.Describe();
    }

    [Fact]
    public void Whoever_has_fought_shows_what_the_server_says_and_is_at_peace()
    {
        var isDepotLeft = false;
        for (var time = 0f; time < 1.5f * Play.Length; time += StepTime)
        {
            war.Step(StepTime);
            GameLoop.Step(StepTime);
            step.Call(StepTime);
            Admin.Update(StepTime);
            Army[] armies = [.. Enumerable.Range(1, MostArmies).Select(id => war.ArmyOf((uint)id)).OfType<Army>()];
            foreach (var army in armies)
            {
                var isFighting = army.IsMoving || army.Target is not null || armies.Any(other => other.Target == army);
                resting[army.Id] = isFighting ? 0f : resting.GetValueOrDefault(army.Id) + StepTime;
                if (resting[army.Id] > LastShot) CheckPeace(army, time);
            }
            // whoever attacks the depot leaves before it falls
            if (isDepotLeft || armies.FirstOrDefault(static army => army.Kind.Arm == Arm.Building && !army.IsWhole) is not { } depot) continue;
            foreach (var attacker in armies.Where(army => army.Target == depot)) war.Retreat(attacker);
            isDepotLeft = true;
        }
        Assert.True(isDepotLeft);
    }

    static void CheckPeace(Army army, float time)
    {
        var unit = MapUnitUtil.GetUnit(army.Side.Id, army.Id)!;
        var figures = unit._bindedCombatTroop?.m_units ?? [unit._bindedCombatBuilding!];
        var shown = figures.Where(static figure => figure.IsAlive).OrderBy(static figure => figure.id).Select(static figure => figure.UIHp);
        Assert.Equal($"{time:0} {army.Name}: {string.Join(' ', army.Hp.Where(static hp => hp > 0))}", $"{time:0} {army.Name}: {string.Join(' ', shown)}");
        Assert.False(unit.IsBattle, $"{army.Name} still fights after {time} seconds.");
    }
}
