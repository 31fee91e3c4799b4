namespace Trelm.Tests;

/// <summary>Tests the script of the sample that tells the client the zoom level.</summary>
public sealed class SampleZoomTests : ScriptedTest
{
    [Fact]
    public void Client_is_told_the_zoom_level()
    {
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("""
            package.loaded['Logic.Maps.Views'] = { WORLD = 3, IsIn = function(view) return view == looksAt end }
            MapMgr = { Instance = { MainCamera = {} } }
            DataCacheUtil = { GetCamHeight = function() return height end, SetCurCtrlCamDatas = function(level) told = level end }
            Zoom = require 'Logic.Zoom'
            """);
        // Level 2 lies between the heights 30 and 55, and level 3 between 55 and 300. A level changes only 1.5 beyond these borders, so a
        // height of 29 still belongs to level 2 when the camera comes from above.
        Assert.Equal([1, 2, 2, 3, 2, 1], new[] { 20, 32, 29, 280, 52, 20 }.Select(height => Level(view: 1, height)));

        // While the player looks at the world map (view 3), the client gets the farthest level, which is 5. Afterwards, the height decides
        // again.
        Assert.Equal((5, 2), (Level(view: 3, height: 280), Level(view: 1, height: 52)));
    }

    /// <summary>Returns the zoom level that the client is told for a view (1 is the island, 3 the world) and a height.</summary>
    int Level(int view, int height) => Run<int>($"looksAt, height = {view}, {height} Zoom.Step() return told");
}
