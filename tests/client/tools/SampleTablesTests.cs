using Trelm.Sample.Build;

namespace Trelm.Tests;

/// <summary>Tests the sample's own tables, and the scripts that use them.</summary>
public sealed class SampleTablesTests : ScriptedTest
{
    public SampleTablesTests()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        var search = admin.luaMgr.luaState!.Loader.SearchPaths;
        search.Add($"{root}/sample/scripts/?");
        search.Add(DesignerTables.Convert($"{root}/sample/tables", Folder) + "/scripts/?");
        Run("""
            luaEntityAdminInst = { SimBattleUtil = require 'Logic.Simulator' }
            sim = SimMgr.Instance
            for _ = 1, 6 do sim:AddNewSim() end
            """);
    }

    [Theory]
    // The templates have the ids 1 for riflemen, 2 for tanks and 3 for field guns.
    [InlineData("{ 1, 0, 0, 0, 0 }", "{ 2, 0, 0, 0, 0 }", "0 1 10")]
    [InlineData("{ 3, 0, 0, 0, 0 }", "{ 1, 0, 0, 0, 0 }", "1 0 1")]
    [InlineData("{ 1, 0, 0, 0, 0 }", "{ 1, 0, 0, 0, 0 }", "0 0 10")]
    [InlineData("{ 0, 0, 0, 0, 0 }", "{ 0, 0, 0, 0, 0 }", "0 0 0")]
    public void Simulated_battle_is_won_by_the_stronger_kind_of_unit(string attack, string defend, string result)
    {
        Run($$"""
            local request = sim.SimReq
            request.attackTempIds, request.defendTempIds = {{attack}}, {{defend}}
            request.attackNums, request.defendNums = { 10, 0, 0, 0, 0 }, { 10, 0, 0, 0, 0 }
            sim:DoSimulate()
            """);
        Assert.Equal(result, Run<string>("local r = sim.SimRes return r.attackWin .. ' ' .. r.defendWin .. ' ' .. r.attackDead[1]"));
    }

    [Fact]
    public void Player_fights_three_enemies_one_after_the_other()
    {
        Run("""
            local request = sim.SimReq
            request.attackTempIds, request.defendTempIds = { 2, 0, 0, 0, 0 }, { 1, 1, 2, 0, 0 }
            request.attackNums, request.defendNums = { 10, 0, 0, 0, 0 }, { 5, 5, 40, 0, 0 }
            sim:DoSimulate2()
            """);
        Assert.Equal("0 0 0 1", Run<string>("local r = sim.SimRes2 return r.playerWin .. ' ' .. table.concat(r.foeWin, ' ')"));
    }

    [Theory]
    [InlineData("require('GameData.Kinds').Slot.muzle", "Kinds.Slot has no 'muzle'")]
    [InlineData("require('Logic.War').State.dugin", "War.State has no 'dugin'")]
    [InlineData("require('Logic.UI.Panels').IsOpen 'Loby'", "the table of panels has no 'Loby'")]
    [InlineData("require('Logic.Session').Hear('Amry', print)", "the table of messages has no 'Amry'")]
    public void Misspelt_name_is_reported_with_its_table(string use, string problem) =>
        Assert.Contains(problem, Assert.Throws<LuaException>(() => Run("local it = " + use)).Message);

    [Fact]
    public void Light_at_noon_is_that_of_the_weather_and_both_midnights_of_a_day_are_equal()
    {
        const string script = """
            local At, row = require('Logic.Daylight').At, require('GameData.Weather').Fair
            local noon, start, last = At(12, 'Fair'), At(0, 'Fair'), At(24, 'Fair')
            local function near(a, b) return math.abs(a - b) < 0.0001 end
            for i = 1, 3 do if not near(noon[3 + i], row.color[i]) or not near(noon[6 + i], row.sky[i]) then return 'noon' end end
            for i = 1, #start do if not near(start[i], last[i]) then return 'midnight' end end
            return near(noon[2], row.intensity) and start[3] == 0 and 'right' or 'strength'
            """;
        Assert.Equal("right", Run<string>(script));
    }
}
