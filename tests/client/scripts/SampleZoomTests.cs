namespace Trelm.Tests;

public sealed class SampleZoomTests : ScriptedTest
{
    [Fact]
    public void The_client_learns_how_near_the_player_looks()
    {
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("""
            package.loaded['Logic.Maps.Views'] = { WORLD = 3, IsIn = function(view) return view == looksAt end }
            MapMgr = { Instance = { MainCamera = {} } }
            DataCacheUtil = { GetCamHeight = function() return height end, SetCurCtrlCamDatas = function(level) told = level end }
            Zoom = require 'Logic.Zoom'
            """);
        Assert.Equal([1, 2, 2, 3, 2, 1], new[] { 20, 32, 29, 280, 52, 20 }.Select(height => Level(1, height)));
        // the camera of the island stays where it was meanwhile, and nobody there is seen
        Assert.Equal((5, 2), (Level(3, 280), Level(1, 52)));
    }

    int Level(int view, int height) => Run<int>($"looksAt, height = {view}, {height} Zoom.Step() return told");
}
