using Trelm.Sample.Build;

namespace Trelm.Tests;

/// <summary>Tests the designers' tables of the sample game in the folder "sample", and the scripts that use them.</summary>
public sealed class SampleTablesTests : ScriptedTest
{
    public SampleTablesTests()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        var search = admin.luaMgr.luaState!.Loader.SearchPaths;
        search.Add($"{root}/sample/scripts/?");
        search.Add(DesignerTables.Convert($"{root}/sample/tables", Folder) + "/scripts/?");
        // The client calls the simulator that the scripts store in luaEntityAdminInst. Each call of AddNewSim adds a template for an army.
        // The sample has six kinds of armies, and each new template gets the next kind: the template with the id 1 is for riflemen, the one
        // with the id 2 for tanks, and so on. The id 0 stands for an empty slot.
        Run("""
            luaEntityAdminInst = { SimBattleUtil = require 'Logic.Simulator' }
            sim = SimMgr.Instance
            for _ = 1, 6 do sim:AddNewSim() end
            nobody, riflemen, tanks, fieldGuns = 0, 1, 2, 3
            """);
    }

    [Theory]
    [InlineData("riflemen", "tanks", false, true, 10)]
    [InlineData("fieldGuns", "riflemen", true, false, 1)]       // The riflemen do about 700 damage. A field gun has 600 hit points.
    [InlineData("riflemen", "riflemen", false, false, 10)]      // Both sides die at the same time.
    [InlineData("nobody", "nobody", false, false, 0)]
    public void Simulated_battle_is_won_by_the_stronger_kind_of_unit(string attack, string defend, bool isWon, bool isLost, int deadCount)
    {
        // Each side has ten figures in the first of its five slots. The expected number of the dead is that of the attackers.
        Run($$"""
            local request = sim.SimReq
            request.attackTempIds, request.defendTempIds = { {{attack}}, 0, 0, 0, 0 }, { {{defend}}, 0, 0, 0, 0 }
            request.attackNums, request.defendNums = { 10, 0, 0, 0, 0 }, { 10, 0, 0, 0, 0 }
            sim:DoSimulate()
            """);
        Assert.Equal(isWon ? 1 : 0, Run<int>("return sim.SimRes.attackWin"));
        Assert.Equal(isLost ? 1 : 0, Run<int>("return sim.SimRes.defendWin"));
        Assert.Equal(deadCount, Run<int>("return sim.SimRes.attackDead[1]"));
    }

    [Fact]
    public void Player_fights_three_enemies_one_after_the_other()
    {
        // The player attacks with 10 tanks. They defeat 5 riflemen twice, but then they lose to 40 tanks. A slot with the id 0 is empty.
        Run("""
            local request = sim.SimReq
            request.attackTempIds, request.defendTempIds = { tanks, 0, 0, 0, 0 }, { riflemen, riflemen, tanks, 0, 0 }
            request.attackNums, request.defendNums = { 10, 0, 0, 0, 0 }, { 5, 5, 40, 0, 0 }
            sim:DoSimulate2()
            """);
        // Only the third enemy has won, so the player has lost.
        Assert.Equal("0 0 1", Run<string>("return table.concat(sim.SimRes2.foeWin, ' ')"));
        Assert.Equal(0, Run<int>("return sim.SimRes2.playerWin"));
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
        // The script returns the name of the first part that is wrong.
        const string script = """
            local At, row = require('Logic.Daylight').At, require('GameData.Weather').Fair
            local noon, start, last = At(12, 'Fair'), At(0, 'Fair'), At(24, 'Fair')
            local function near(a, b) return math.abs(a - b) < 0.0001 end

            -- The light is a list of numbers: direction and strength of the sun, strength of the shadows, and then red, green and blue of
            -- the sun, the sky, the horizon and the ground.
            local STRENGTH, SHADOW, SUN, SKY = 2, 3, 4, 7
            for i = 0, 2 do
                if not near(noon[SUN + i], row.color[i + 1]) then return 'colour of the sun at noon' end
                if not near(noon[SKY + i], row.sky[i + 1]) then return 'colour of the sky at noon' end
            end
            for i = 1, #start do
                if not near(start[i], last[i]) then return 'midnight' end
            end
            if not near(noon[STRENGTH], row.intensity) then return 'strength of the sun at noon' end
            if start[SHADOW] ~= 0 then return 'shadow at midnight' end
            return 'nothing'
            """;
        Assert.Equal("nothing", Run<string>(script));
    }
}
