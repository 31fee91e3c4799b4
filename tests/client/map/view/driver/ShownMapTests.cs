using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The world map from frame to frame, under a camera that looks straight down.</summary>
public sealed class ShownMapTests : ScriptedTest
{
    readonly Camera eye = new GameObject("eye").Add<Camera>();
    readonly World2D world;
    readonly MapInfo map;

    public ShownMapTests()
    {
        GameLayers.Define();
        (eye.IsMain, eye.Far, eye.Transform.Rotation) = (true, 1000f, Rotation.Euler(90f, 0f, 0f));
        map = TwoVillages.Make(Folder);
        World2D.InitHexgonMap(64, 32, 2.5f);
        world = new GameObject("world").Add<World2D>();
        (world.enableCustomThumbHeight, world.customThumbHeightMin, world.customThumbHeightMax) = (true, 400f, 500f);
        world.LoadMapInfo(map);
        MapMgr.Instance.CreateMapArea();
        At(100f);
    }

    static Material Ink() => new(Shader.Find("Unlit/Transparent Colored"));

    void At(float height)
    {
        eye.Transform.Position = new(0f, height, 0f);
        GameLoop.Step(0f);
    }

    bool Shows(string layer) => (eye.CullingMask & 1 << Layers.IndexOf(layer)) != 0;

    [Fact]
    public void A_camera_that_rises_sees_the_picture_of_the_map()
    {
        world.curvedOffset = 5f;
        Material?[] roads = world.resources!.thumbnailAreaPathMats = [Ink(), Ink(), Ink()];
        Assert.Equal((0f, true, false, 0.0005f), Seen(300f));
        Assert.Equal(1.3f, ShaderGlobals.GetFloat(MapShader.CameraBasedScale));
        Assert.Equal((0.5f, true, true, 0f), Seen(450f));
        Assert.All(roads, static road => Assert.Equal(0.5f, road!.GetFloat(MapShader.Alpha)));
        Assert.Equal((1f, false, true, 0f), Seen(500f));
        world.curvedRenderingEnabled = false;
        Assert.Equal((0f, true, false, 0f), Seen(300f));
        admin.dataCacheComp.zoomLv = 2;
        At(500f);
        Assert.True(Shows("3DUI") && Shows("GroundFx"));
        world.Enable3DUI(false);
        admin.dataCacheComp.zoomLv = 3;
        At(500f);
        Assert.False(Shows("3DUI") || Shows("GroundFx"));
        EngineObject.DestroyNow(world.Object);
        Assert.True(Shows("Default"));

        (float, bool, bool, float) Seen(float height)
        {
            At(height);
            return (world.thumbnailAlphaWeight, Shows("Default"), Shows("Map"), ShaderGlobals.GetVector(MapShader.CurvedParam).X);
        }
    }

    [Fact]
    public void Scripts_hear_of_the_world_and_its_maps()
    {
        Run("""
            heard = ''
            local function hear(text) return function(...) heard = heard .. text:format(...) end end
            World2D.OnWorldLoaded = World2D.OnWorldLoaded + hear 'world;'
            LuaMainLoop = { OnMapLoaded = hear 'map %d from %d %d to %d %d, at %.0f %.0f;', OnMapUnloaded = hear 'no map %d;' }
            luaEntityAdminInst = { MapUtil = { SetHexWorld = function(world) heard = heard .. world.hexWorldGridSize.x .. ';' end } }
            """);
        ResourcesMgr.Instance.AddAsset("snow", new MapInfo { mapAssetPath = map.mapAssetPath, biomeType = BiomeType.Snow });
        var other = new GameObject("other").Add<World2D>();
        GameLoop.Step();
        other.LoadMapAsync(3, "snow", 32, 0, 2);
        GameLoop.Step();
        MapMgr.Instance.CreateMapArea();
        Assert.Equal(BattleConst.ColEnemySnow, (Color)ShaderGlobals.GetVector(UnitShader.GlobalInstancedEnemyColor));
        Assert.False(FogOfWarManager.IsFogValid());     // it is a dungeon
        other.UnloadMap(3);
        Assert.Equal("world;map 3 from 32 0 to 64 32, at 5921 17933;64;no map 3;", Run<string>("return heard"));
    }

    [Fact]
    public void The_ocean_rises_and_leaves_a_wet_shore()
    {
        map.waveSpeed = MathF.PI / 2f / (Clock.GameTime + 1f);
        GameLoop.Step(1f);
        Assert.Equal((-1.7f, -1.7f), Heights());
        map.waveSpeed = 0f;
        GameLoop.Step(1f);
        Assert.Equal((-1.85f, -1.75f), Heights());

        static (float, float) Heights() => (MathF.Round(ShaderGlobals.GetFloat(MapShader.OceanHeight), 3), MathF.Round(ShaderGlobals.GetFloat(MapShader.WetHeight), 3));
    }

    [Fact]
    public void Water_and_ground_follow_the_quality()
    {
        (map.oceanMat, map.terrainMat) = (Ink(), Ink());
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Water, FeatureLevel.Low);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Terrain, FeatureLevel.Middle);
        Assert.True(map.oceanMat.IsKeywordEnabled("LOD_LOW") && map.terrainMat.IsKeywordEnabled("LOD_MID"));
        // so do those of the next map
        (map.oceanMat, map.terrainMat) = (Ink(), Ink());
        world.SetCurrentMap(0);
        Assert.True(map.oceanMat.IsKeywordEnabled("LOD_LOW") && map.terrainMat.IsKeywordEnabled("LOD_MID"));
    }

    [Fact]
    public void Scripts_show_how_prosperous_the_land_is()
    {
        var levels = world.resources!.thumbnailProsperityLevelMat = Ink();
        (map.prosperityLevelMap, map.prosperityLevels, world.showThumbnailProsperityLevel) = (Texture2D.White, 4, true);
        At(450f);
        Assert.Equal(4f, levels.GetFloat(MapShader.LevelCount));
    }

    [Fact]
    public void The_fog_is_drawn_with_the_map()
    {
        var cloud = Ink();
        new GameObject("fog").Add<FogOfWarManager>(fog => (fog.fowMat, fog.fowCombineMat, fog.cloudHeightOverCameraHeight) = (cloud, cloud, Curve.Straight((0f, 0f), (100f, 12f))));
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        At(50f);
        Assert.True(cloud.GetVector(MapShader.ViewBounds).Z > 0f);
        Assert.Equal(6f, cloud.GetFloat(MapShader.CloudHeight));
    }

    [Fact]
    public void Roads_are_drawn_in_every_frame_from_near()
    {
        Material common = Ink(), own = Ink();
        world.areaPathWidthWeight = Curve.Constant(2f);
        world.resources!.defaultBiomeBasedData = new() { areaPathRailMat = common };
        Assert.Equal((2f, 0f), Widths(100f));
        Assert.Equal((2f, 0f), Widths(100f));
        Assert.Equal((0f, 0f), Widths(350f));
        Material steps = Ink(), tracks = Ink();
        map.biomeBaseData = new() { areaPathBaseMat = Ink(), areaPathRailMat = own, areaPathHighwayMat = Ink(), humanoidFootPrintMat = steps, vehicleFootPrintMat = tracks };
        Assert.Equal((0f, 2f), Widths(100f));
        Assert.Equal((steps, tracks), (world.GetHumanoidFootPrintMat(), world.GetVehicleFootPrintMat()));

        (float, float) Widths(float height)
        {
            common.SetFloat(MapShader.LineWidthWeight, 0f);
            own.SetFloat(MapShader.LineWidthWeight, 0f);
            At(height);
            return (common.GetFloat(MapShader.LineWidthWeight), own.GetFloat(MapShader.LineWidthWeight));
        }
    }

    [Fact]
    public void Trenches_are_seen_from_high_up_until_their_time_is_over()
    {
        var trench = world.resources!.trenchLineMat = Ink();
        world.thumbnailTrenchUVDis = Curve.Straight((100f, 8f), (200f, 10f));
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);
        Assert.Equal([0f, 1f], new[] { 50f, 150f }.Select(Alpha));
        Assert.Equal(9f, trench.GetFloat(MapShader.UVSlices));
        World2D.SetTrenchEndTime(0);
        Assert.Equal(0f, Alpha(150f));

        float Alpha(float height)
        {
            trench.SetFloat(MapShader.Alpha, 0f);
            At(height);
            return trench.GetFloat(MapShader.Alpha);
        }
    }

    [Fact]
    public void Cities_are_joined_by_lines_and_routes()
    {
        Run("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtCheckCameraMode = function(mode) return mode == 3 end } }");
        Material line = Ink(), route = Ink();
        (world.resources!.globalMapCityLineMats, world.resources.customCityLineMat) = ([line], route);
        (world.globalMapCityLineRange, world.globalMapCurve) = ([new(100f, 400f)], Curve.Constant(5f));
        world.globalMapData = new() { cityLines = [Line(0, 1, 0f), Line(2, 1, 20f)] };
        Assert.Equal([0f, 0.5f, 1f, 0.5f, 0f], new[] { 50f, 150f, 250f, 350f, 450f }.Select(Alpha));
        world.UpdateGlobalMapHightlightCity([new(0, 1)]);
        Assert.Equal(0.5f, Alpha(250f));        // the others step back
        world.UpdateGlobalMapHightlightCity([]);
        Assert.Equal(1f, Alpha(250f));
        Assert.Equal(0.0005f, ShaderGlobals.GetVector(MapShader.CurvedParam).X);

        // the second leg runs against its line
        for (var round = 0; round < 2; round++)
        {
            world.ShowCustomCityLines([new(0, 1), new(1, 2)], 4f);
            GameLoop.Step(1f);
            Assert.Equal(0.25f, route.GetFloat(MapShader.ScanLocalTime));
        }
        var way = MapLines.customMeshLine!.Positions.Span.ToArray().Select(static point => MathF.Round(point.X, 2)).ToArray();
        Assert.Equal(way.Order(), way);

        float Alpha(float height)
        {
            At(height);
            return line.GetFloat(MapShader.Alpha);
        }
    }

    /// <summary>From a place to the city in the middle.</summary>
    static CityLine Line(int from, int to, float x)
    {
        CityLine line = new() { startIdx = from, endIdx = to, layer = CityLineLayer.Layer11 };
        line.AddPoint(new(x, 0f), -1);
        line.AddPoint(new(10f, 0f), -1);
        return line;
    }

    [Fact]
    public void A_touch_of_the_bent_global_map_is_told_for_a_flat_one()
    {
        (world.curvedFactor, world.globalMapCurve) = (1f, Curve.Constant(5f));
        var middle = Screen.Height / 2;
        // a point 100 rows above the middle is shown 100² * 5 / 100² lower
        Assert.Equal(middle + 100f, world.CalculateOriginScreenY(middle + 95f), 0.01f);
    }

    [Fact]
    public void Things_look_like_the_ground_of_the_map()
    {
        map.biomeType = BiomeType.Snow;
        GameObject grass = new("grass"), snow = new("snow");
        var house = new GameObject("house").Add<DislpayModelByBiome>(house => (house.m_GrasslandModel, house.m_SnowModel) = (grass, snow)).Object;
        GameLoop.Step();
        Assert.Equal((false, true), (grass.ActiveSelf, snow.ActiveSelf));
        house.SetActive(false);
        Assert.False(snow.ActiveSelf);
        map.biomeType = BiomeType.Grassland;
        house.SetActive(true);
        GameLoop.Step();
        Assert.Equal((true, false), (grass.ActiveSelf, snow.ActiveSelf));
    }

    [Fact]
    public void The_map_rests_while_its_ground_is_shown_elsewhere()
    {
        map.terrainMat = Ink();
        GameObject train = new("train"), stage = new("stage");
        stage.SetActive(false);
        var ground = stage.Add<MeshRenderer>();
        ground.Mesh = world.terrainMesh;
        var view = stage.Add<TerrainBlendRT>();
        (view.movingRefObj, view.viewCamera) = (train, new GameObject("view").Add<Camera>());
        List<Camera> told = [];
        World2D.CameraFound += told.Add;
        stage.SetActive(true);
        Assert.False(world.Object.ActiveSelf || eye.Object.ActiveSelf);
        Assert.Equal([3f, 3f, 5f], new[] { 3f, 500f, 502f }.Select(Scrolled));      // a jump in between is no way
        stage.SetActive(false);
        Assert.True(world.Object.ActiveSelf && eye.Object.ActiveSelf);
        World2D.CameraFound -= told.Add;
        Assert.Equal([view.viewCamera, eye], told);     // by which shadows are drawn
        // the player leaves the map from there
        stage.SetActive(true);
        EngineObject.DestroyNow(world.Object);
        Assert.True(eye.Object.ActiveSelf);

        float Scrolled(float x)
        {
            train.Transform.Position = new(x, 0f, 0f);
            GameLoop.Step();
            return ground.SharedMaterial!.GetVector(MapShader.WorldOffset).X;
        }
    }
}
