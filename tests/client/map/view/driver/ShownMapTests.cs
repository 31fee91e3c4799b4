using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests what the world map updates in each frame, with a camera that looks straight down on a map with two villages.</summary>
public sealed class ShownMapTests : ScriptedTest
{
    readonly Camera camera = new GameObject("camera").Add<Camera>();
    readonly World2D world;
    readonly MapInfo map;

    /// <summary>Shows a map with two villages from a height of 100.</summary>
    public ShownMapTests()
    {
        GameLayers.Define();
        camera.IsMain = true;
        camera.Far = 1000f;
        camera.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        map = TwoVillages.Make(Folder);
        World2D.InitHexgonMap(width: 64, height: 32, gridInnerRadius: 2.5f);
        world = new GameObject("world").Add<World2D>();

        // Between these heights, the map fades into its thumbnail.
        world.enableCustomThumbHeight = true;
        world.customThumbHeightMin = 400f;
        world.customThumbHeightMax = 500f;
        world.LoadMapInfo(map);
        MapMgr.Instance.CreateMapArea();
        MoveCamera(100f);
    }

    /// <summary>Creates a material whose values the tests read.</summary>
    static Material CreateMaterial() => new(Shader.Find("Unlit/Transparent Colored"));

    void MoveCamera(float height)
    {
        camera.Transform.Position = new(0f, height, 0f);
        GameLoop.Step(0f);
    }

    bool IsLayerVisible(string layer) => (camera.CullingMask & 1 << Layers.IndexOf(layer)) != 0;

    [Fact]
    public void Height_of_the_camera_selects_layers_and_opacity_of_the_thumbnail()
    {
        world.curvedOffset = 5f;
        Material?[] roads = [CreateMaterial(), CreateMaterial(), CreateMaterial()];
        world.resources!.thumbnailAreaPathMats = roads;

        // The expected values are the opacity of the thumbnail, the visibility of the map and of the thumbnail, and the curvature of the
        // world. The curvature is curvedOffset / curvedDistance², and the thumbnail is flat.
        const float Curvature = 5f / (100f * 100f);
        Assert.Equal((0f, true, false, Curvature), ViewAt(300f));

        // The scale of lines and signs is 1 on the ground, and grows by 1 for every 1000 units of height.
        Assert.Equal(1.3f, ShaderGlobals.GetFloat(MapShader.CameraBasedScale));

        // The map fades into its thumbnail between the heights 400 and 500.
        Assert.Equal((0.5f, true, true, 0f), ViewAt(450f));
        Assert.All(roads, static road => Assert.Equal(0.5f, road!.GetFloat(MapShader.Alpha)));
        Assert.Equal((1f, false, true, 0f), ViewAt(500f));

        // The curvature can be switched off.
        world.curvedRenderingEnabled = false;
        Assert.Equal((0f, true, false, 0f), ViewAt(300f));

        // Signs in the world can be switched off, and effects on the ground are only visible at low zoom levels.
        admin.dataCacheComp.zoomLv = 2;
        MoveCamera(500f);
        Assert.True(IsLayerVisible("3DUI"));
        Assert.True(IsLayerVisible("GroundFx"));
        world.Enable3DUI(false);
        admin.dataCacheComp.zoomLv = 3;
        MoveCamera(500f);
        Assert.False(IsLayerVisible("3DUI"));
        Assert.False(IsLayerVisible("GroundFx"));

        // The camera gets its layers back when the world is destroyed.
        EngineObject.DestroyNow(world.Object);
        Assert.True(IsLayerVisible("Default"));

        // The map is drawn to the layer "Default", and its thumbnail to the layer "Map".
        (float Opacity, bool IsMapVisible, bool IsThumbnailVisible, float Curvature) ViewAt(float height)
        {
            MoveCamera(height);
            var curvature = ShaderGlobals.GetVector(MapShader.CurvedParam).X;
            return (world.thumbnailAlphaWeight, IsLayerVisible("Default"), IsLayerVisible("Map"), curvature);
        }
    }

    [Fact]
    public void Scripts_are_notified_when_the_world_and_its_maps_are_loaded()
    {
        // The scripts append each notification to a text. The handlers in LuaMainLoop and luaEntityAdminInst are called by their names.
        Run("""
            log = ''
            local function append(text) return function(...) log = log .. text:format(...) end end
            World2D.OnWorldLoaded = World2D.OnWorldLoaded + append 'world;'
            LuaMainLoop = {
                OnMapLoaded = append 'map %d from %d %d to %d %d, at %.0f %.0f;',
                OnMapUnloaded = append 'no map %d;',
            }
            luaEntityAdminInst = { MapUtil = { SetHexWorld = function(world) log = log .. world.hexWorldGridSize.x .. ';' end } }
            """);
        ResourcesMgr.Instance.AddAsset("snow", new MapInfo { mapAssetPath = map.mapAssetPath, biomeType = BiomeType.Snow });
        var secondWorld = new GameObject("second world").Add<World2D>();
        GameLoop.Step();
        secondWorld.LoadMapAsync(id: 3, "snow", pivotX: 32, pivotY: 0, loadType: 2);
        GameLoop.Step();
        MapMgr.Instance.CreateMapArea();

        // Units have other colours on snow. The load type 2 marks a dungeon, which has no fog.
        Assert.Equal(BattleConst.ColEnemySnow, (Color)ShaderGlobals.GetVector(UnitShader.GlobalInstancedEnemyColor));
        Assert.False(FogOfWarManager.IsFogValid());
        secondWorld.UnloadMap(3);

        // A dungeon has its centre at (6000, 18000). The map is 162.5 units wide and 140 units high, so its lower left corner is 81.25
        // units to the left and 70 units below. The centre of the first node lies 2.5 units to the right of this corner and 2.9 units above
        // it. Its position is reported without fractions.
        const string FirstNode = "5921 17933";

        // The map has 32 x 32 nodes, and begins at node (32, 0) of the world. The number 64 is the width of the world's grid, which
        // CreateMapArea() reports.
        Assert.Equal($"world;map 3 from 32 0 to 64 32, at {FirstNode};64;no map 3;", Run<string>("return log"));
    }

    [Fact]
    public void Ocean_rises_and_the_shore_dries_slowly_afterwards()
    {
        // The height of the ocean follows sin(waveSpeed * time). Choose the wave speed so that the ocean is highest after one second. The
        // sine then has its highest value, sin(90 degrees).
        map.waveSpeed = MathF.PI / 2f / (Clock.GameTime + 1f);
        GameLoop.Step(1f);
        Assert.Equal((-1.7f, -1.7f), OceanAndWetHeight());

        // Without waves, the ocean stays at -1.85, halfway between its lowest height (-2) and its highest height (-1.7). The wet part of
        // the shore sinks by 0.05 in one second.
        map.waveSpeed = 0f;
        GameLoop.Step(1f);
        Assert.Equal((-1.85f, -1.75f), OceanAndWetHeight());

        static (float, float) OceanAndWetHeight()
        {
            var oceanHeight = ShaderGlobals.GetFloat(MapShader.OceanHeight);
            var wetHeight = ShaderGlobals.GetFloat(MapShader.WetHeight);
            return (MathF.Round(oceanHeight, 3), MathF.Round(wetHeight, 3));
        }
    }

    [Fact]
    public void Materials_of_water_and_ground_follow_the_quality_settings()
    {
        // The keyword of a material selects how detailed its shader is.
        map.oceanMat = CreateMaterial();
        map.terrainMat = CreateMaterial();
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Water, FeatureLevel.Low);
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Terrain, FeatureLevel.Middle);
        Assert.True(map.oceanMat.IsKeywordEnabled("LOD_LOW"));
        Assert.True(map.terrainMat.IsKeywordEnabled("LOD_MID"));

        // The settings are also applied to the materials of a map that is shown later.
        map.oceanMat = CreateMaterial();
        map.terrainMat = CreateMaterial();
        world.SetCurrentMap(0);
        Assert.True(map.oceanMat.IsKeywordEnabled("LOD_LOW"));
        Assert.True(map.terrainMat.IsKeywordEnabled("LOD_MID"));
    }

    [Fact]
    public void Prosperity_of_the_regions_can_be_shown_on_the_thumbnail()
    {
        var material = CreateMaterial();
        world.resources!.thumbnailProsperityLevelMat = material;
        map.prosperityLevelMap = Texture2D.White;
        map.prosperityLevels = 4;
        world.showThumbnailProsperityLevel = true;

        // The material gets its values when the thumbnail is drawn, which is visible at this height.
        MoveCamera(450f);
        Assert.Equal(4f, material.GetFloat(MapShader.LevelCount));
    }

    [Fact]
    public void Fog_is_drawn_at_a_height_that_depends_on_the_camera()
    {
        var cloudMaterial = CreateMaterial();
        new GameObject("fog").Add<FogOfWarManager>(fog =>
        {
            fog.fowMat = cloudMaterial;
            fog.fowCombineMat = cloudMaterial;
            fog.cloudHeightOverCameraHeight = Curve.Straight((0f, 0f), (100f, 12f));        // From camera heights to cloud heights.
        });
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: false);

        // The material gets its values only when the fog is drawn. The curve leads to a cloud height of 12 for a camera at 100, so for a
        // camera at 50, the clouds are at 6.
        MoveCamera(50f);
        Assert.True(cloudMaterial.GetVector(MapShader.ViewBounds).Z > 0f);
        Assert.Equal(12f / 2f, cloudMaterial.GetFloat(MapShader.CloudHeight));
    }

    [Fact]
    public void Roads_are_drawn_in_every_frame_while_the_camera_is_low()
    {
        // The width of a material is only set when a road is drawn with it.
        const float Drawn = 2f, NotDrawn = 0f;
        Material defaultMaterial = CreateMaterial(), mapMaterial = CreateMaterial();
        world.areaPathWidthWeight = Curve.Constant(Drawn);
        world.resources!.defaultBiomeBasedData = new() { areaPathRailMat = defaultMaterial };

        // The map has no materials yet, so the railway is drawn with the default material. A road is marked when it is drawn, so that each
        // frame draws it only once. The second call checks that the next frame draws it again. Above a height of 300, no road is drawn.
        Assert.Equal((Drawn, NotDrawn), LineWidths(100f));
        Assert.Equal((Drawn, NotDrawn), LineWidths(100f));
        Assert.Equal((NotDrawn, NotDrawn), LineWidths(350f));

        // Once the map has a complete set of materials, they are used instead of the default ones.
        Material footprints = CreateMaterial(), tracks = CreateMaterial();
        map.biomeBaseData = new()
        {
            areaPathBaseMat = CreateMaterial(),
            areaPathRailMat = mapMaterial,
            areaPathHighwayMat = CreateMaterial(),
            humanoidFootPrintMat = footprints,
            vehicleFootPrintMat = tracks,
        };
        Assert.Equal((NotDrawn, Drawn), LineWidths(100f));
        Assert.Same(footprints, world.GetHumanoidFootPrintMat());
        Assert.Same(tracks, world.GetVehicleFootPrintMat());

        // Returns the line widths in both materials, after a frame with the camera at this height.
        (float InDefaultMaterial, float InMapMaterial) LineWidths(float height)
        {
            defaultMaterial.SetFloat(MapShader.LineWidthWeight, NotDrawn);
            mapMaterial.SetFloat(MapShader.LineWidthWeight, NotDrawn);
            MoveCamera(height);
            return (defaultMaterial.GetFloat(MapShader.LineWidthWeight), mapMaterial.GetFloat(MapShader.LineWidthWeight));
        }
    }

    [Fact]
    public void Trenches_are_visible_from_high_up_until_their_time_is_over()
    {
        var material = CreateMaterial();
        world.resources!.trenchLineMat = material;

        // The pattern of the trenches has the length 8 at a height of 100, and the length 10 at a height of 200.
        world.thumbnailTrenchUVDis = Curve.Straight((100f, 8f), (200f, 10f));

        // Show the trenches for the next 100 seconds. The server time is given in milliseconds.
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);

        // Trenches are visible from a height of 100 on. The height of 150 is halfway between 100 and 200, and so is the length of the
        // pattern between 8 and 10.
        Assert.Equal([0f, 1f], new[] { 50f, 150f }.Select(OpacityAt));
        Assert.Equal((8f + 10f) / 2f, material.GetFloat(MapShader.UVSlices));

        // The time is over.
        World2D.SetTrenchEndTime(0);
        Assert.Equal(0f, OpacityAt(150f));

        // The opacity is only set when a trench is drawn.
        float OpacityAt(float height)
        {
            material.SetFloat(MapShader.Alpha, 0f);
            MoveCamera(height);
            return material.GetFloat(MapShader.Alpha);
        }
    }

    [Fact]
    public void City_lines_fade_with_the_height_and_a_route_lights_up_over_time()
    {
        // The scripts report that the global map is shown, which is camera mode 3.
        Run("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtCheckCameraMode = function(mode) return mode == 3 end } }");
        Material lineMaterial = CreateMaterial(), routeMaterial = CreateMaterial();
        world.resources!.globalMapCityLineMats = [lineMaterial];
        world.resources.customCityLineMat = routeMaterial;
        world.globalMapCityLineRange = [new(100f, 400f)];
        world.globalMapCurve = Curve.Constant(5f);
        world.globalMapData = new() { cityLines = [CreateLine(0, 1, startX: 0f), CreateLine(2, 1, startX: 20f)] };

        // The lines are visible between the heights 100 and 400, and fade over a distance of 100 at both ends.
        Assert.Equal([0f, 0.5f, 1f, 0.5f, 0f], new[] { 50f, 150f, 250f, 350f, 450f }.Select(OpacityAt));

        // While a line is highlighted, all others have half of their opacity, which is the default of cityLineDarkFactor.
        world.UpdateGlobalMapHightlightCity([new(0, 1)]);
        Assert.Equal(0.5f, OpacityAt(250f));
        world.UpdateGlobalMapHightlightCity([]);
        Assert.Equal(1f, OpacityAt(250f));

        // The global map has a curvature of its own. It is globalMapCurve / curvedDistance², which is 5 / 100².
        Assert.Equal(5f / (100f * 100f), ShaderGlobals.GetVector(MapShader.CurvedParam).X);

        // Each call lets a light travel along the route within four seconds, from the start again. After one second, the light has
        // travelled a quarter of the way.
        for (var round = 0; round < 2; round++)
        {
            world.ShowCustomCityLines([new(0, 1), new(1, 2)], time: 4f);
            GameLoop.Step(1f);
            Assert.Equal(1f / 4f, routeMaterial.GetFloat(MapShader.ScanLocalTime));
        }

        // The route leads from west to east, although it follows the second line from its end to its start.
        var points = MapLines.customMeshLine!.Positions.Span.ToArray();
        var columns = points.Select(static point => MathF.Round(point.X, 2)).ToArray();
        Assert.Equal(columns.Order(), columns);

        float OpacityAt(float height)
        {
            MoveCamera(height);
            return lineMaterial.GetFloat(MapShader.Alpha);
        }
    }

    /// <summary>Creates a line from a position on the x axis to x = 10.</summary>
    static CityLine CreateLine(int startCity, int endCity, float startX)
    {
        var line = new CityLine { startIdx = startCity, endIdx = endCity, layer = CityLineLayer.Layer11 };
        line.AddPoint(new(startX, 0f), idx: -1);
        line.AddPoint(new(10f, 0f), idx: -1);
        return line;
    }

    [Fact]
    public void Screen_row_on_the_curved_global_map_is_converted_to_the_flat_map()
    {
        world.curvedFactor = 1f;
        const float Curvature = 5f;
        world.globalMapCurve = Curve.Constant(Curvature);
        var middleRow = Screen.Height / 2;

        // A point that is x rows above the middle of a flat map is drawn Curvature * (x / curvedDistance)² rows lower. The row here equals
        // curvedDistance, which is 100 by default, so the point is drawn Curvature rows lower.
        var row = world.curvedDistance;
        Assert.Equal(middleRow + row, world.CalculateOriginScreenY(middleRow + row - Curvature), 0.01f);
    }

    [Fact]
    public void Building_shows_the_model_for_the_ground_of_the_map()
    {
        map.biomeType = BiomeType.Snow;
        GameObject grassModel = new("grass"), snowModel = new("snow");
        var building = new GameObject("building").Add<DislpayModelByBiome>(models =>
        {
            models.m_GrasslandModel = grassModel;
            models.m_SnowModel = snowModel;
        }).Object;
        GameLoop.Step();
        Assert.False(grassModel.ActiveSelf);
        Assert.True(snowModel.ActiveSelf);

        // The model is chosen again when the building is activated.
        building.SetActive(false);
        Assert.False(snowModel.ActiveSelf);
        map.biomeType = BiomeType.Grassland;
        building.SetActive(true);
        GameLoop.Step();
        Assert.True(grassModel.ActiveSelf);
        Assert.False(snowModel.ActiveSelf);
    }

    [Fact]
    public void World_map_is_inactive_while_another_scene_shows_its_ground()
    {
        map.terrainMat = CreateMaterial();
        var train = new GameObject("train");
        var scene = new GameObject("scene");
        scene.SetActive(false);
        var ground = scene.Add<MeshRenderer>();
        ground.Mesh = world.terrainMesh;
        var view = scene.Add<TerrainBlendRT>();
        view.movingRefObj = train;
        view.viewCamera = new GameObject("view").Add<Camera>();
        var reportedCameras = new List<Camera>();
        World2D.CameraFound += reportedCameras.Add;

        // Activating the scene deactivates the world map with its camera.
        scene.SetActive(true);
        Assert.False(world.Object.ActiveSelf);
        Assert.False(camera.Object.ActiveSelf);

        // The ground scrolls with the train, but not when the train jumps to another place. The train travels 3 units, jumps to x = 500,
        // and travels 2 units from there.
        Assert.Equal([3f, 3f, 5f], new[] { 3f, 500f, 502f }.Select(ScrolledDistance));

        // The world map returns when the scene is deactivated. CameraFound has reported two cameras: the
        // scene's camera when the scene was activated, and now the camera of the world map.
        scene.SetActive(false);
        Assert.True(world.Object.ActiveSelf);
        Assert.True(camera.Object.ActiveSelf);
        World2D.CameraFound -= reportedCameras.Add;
        Assert.Equal([view.viewCamera, camera], reportedCameras);

        // The camera is also activated when the world map is destroyed meanwhile.
        scene.SetActive(true);
        EngineObject.DestroyNow(world.Object);
        Assert.True(camera.Object.ActiveSelf);

        float ScrolledDistance(float trainX)
        {
            train.Transform.Position = new(trainX, 0f, 0f);
            GameLoop.Step();
            return ground.SharedMaterial!.GetVector(MapShader.WorldOffset).X;
        }
    }
}
