using System.Text;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests the pixels of the world map, mostly with the shaders of the sample. The camera looks straight down on a map with two villages. Its
/// centre is the origin, and its edge is about 80 units away.
/// </summary>
public sealed class MapPictureTests : DrawingTest
{
    /// <summary>Shader that gives the coastal nodes the greatest height in the height map.</summary>
    const string CoastHeightShader = """
        { "name": "Test/Coast", "include": ["./map.glsl"], "depthTest": "always", "cull": "off" }

        #vertex
        PER_INSTANCE vec4 _Trans;
        void main() { gl_Position = onTarget(vec4(_BoundsMin.xz, _BoundsSizeInv.xz), middleOf(_Trans.xy) + position.xz); }

        #fragment
        void main() { result = vec4(1.0); }
        """;

    /// <summary>Shader that draws the ground in shades of grey, by its height in the height map.</summary>
    const string ShowHeightShader = """
        { "name": "Test/Heights", "include": ["./map.glsl"], "cull": "off" }

        VARYING vec2 heightMapPosition;

        #vertex
        void main()
        {
            vec3 worldPosition = toWorld(position);
            heightMapPosition = within(vec4(_BoundsMin.xz, _BoundsSizeInv.xz), worldPosition.xz);
            gl_Position = projection * view * vec4(worldPosition, 1.0);
        }

        #fragment
        uniform sampler2D _HeightTex;
        void main() { result = texture(_HeightTex, heightMapPosition).rrrr; }
        """;

    /// <summary>Shader for the thumbnail. Red and green are the position on the map, from 0 to 1.</summary>
    const string MapPositionShader = """
        { "name": "Test/Picture", "include": ["./map.glsl"], "queue": 1900, "cull": "off" }

        VARYING vec2 mapPosition;

        #vertex
        void main()
        {
            vec3 worldPosition = toWorld(position);
            mapPosition = within(_WorldBounds, worldPosition.xz);
            gl_Position = projection * view * vec4(worldPosition, 1.0);
        }

        #fragment
        uniform float _Alpha;
        void main() { result = vec4(mapPosition, 0.0, 1.0) * _Alpha; }
        """;

    /// <summary>
    /// Shader for lines between cities. A line is red if it flows from its start to its end, green if it flows back, and blue if it does
    /// not flow.
    /// </summary>
    const string FlowDirectionShader = """
        { "name": "Test/Flow", "include": ["./map.glsl"], "cull": "off", "properties": { "_FlowSpeed": 0 } }

        #vertex
        void main()
        {
            vec3 worldPosition = toWorld(position);
            worldPosition.xz += vec2(normal.y, -normal.x) * 5.0;
            gl_Position = projection * view * vec4(worldPosition, 1.0);
        }

        #fragment
        uniform float _FlowSpeed;
        void main() { result = vec4(_FlowSpeed < 0.0, _FlowSpeed > 0.0, _FlowSpeed == 0.0, 1.0); }
        """;

    static readonly string shaderFolder = Path.Combine(SampleFonts.Sample, "assets/modules/terrainsystem/renderresources");

    readonly Camera camera = AddCamera();
    readonly World2D world;

    public MapPictureTests()
    {
        GameLayers.Define();
        camera.IsMain = true;
        camera.Orthographic = false;
        camera.Far = 1000f;
        camera.Transform.SetPlace(new(0f, 200f, 0f), Rotation.Euler(90f, 0f, 0f));
        World2D.InitHexgonMap(32, 32, 2.5f);
        world = new GameObject("world").Add<World2D>();
        world.enableCustomThumbHeight = true;
        world.borderFadeCurve = Curve.Constant(1f);
        world.resources = world.Object.Add<WorldResources>();
    }

    /// <summary>Creates a material with a shader of the sample.</summary>
    static Material LoadMaterial(string shaderName) => CreateMaterial(File.ReadAllText($"{shaderFolder}/{shaderName}.shader"));

    static Material CreateMaterial(string shaderText)
    {
        var shader = Shader.Load(Encoding.UTF8.GetBytes(shaderText), "test", file => File.ReadAllText(Path.Combine(shaderFolder, file)));
        return new(shader!);
    }

    /// <summary>Draws a frame, and returns the colour that a position on the ground has on the screen.</summary>
    Color ColorAt(Vector2 position)
    {
        GameLoop.Step(0f);
        var viewportPosition = camera.WorldToViewport(new(position.X, 0f, position.Y));
        return Pixel((int)(viewportPosition.X * Width), (int)(viewportPosition.Y * Height));
    }

    /// <summary>
    /// Shows a map, and renders the borders of its territories to a single texture. Villages join and leave within one second.
    /// </summary>
    AreaCollectionInstance ShowVillages(MapInfo map)
    {
        var resources = world.resources!;
        resources.areaBorderMaterial = LoadMaterial("border");
        resources.areaBorderAnimMaterial = LoadMaterial("border");
        resources.areaBorderAnimMaterial.EnableKeyword("JOINING");
        resources.areaBorderAnimUnionMaterial = LoadMaterial("borderunion");
        resources.areaBorderGradientMaterial = LoadMaterial("bordergradient");
        world.unionBorderThreshold = Curve.Straight((0f, 0f), (1f, 1f));
        world.unionAreaMultiplier = Curve.Constant(1f);
        var villages = world.LoadMapInfo(map).collectionInst!;
        GameLoop.Step(0f);
        world.InitBorderRender(0, 1);
        return villages;
    }

    /// <summary>Shows a map that is completely covered by fog, or has no fog.</summary>
    FogOfWarManager ShowFog(bool isFullyVisible, Material cloudMaterial)
    {
        world.LoadMapInfo(TwoVillages.Make(Folder));
        MapMgr.Instance.CreateMapArea();
        FogOfWarUtil.InitFogOfWarData(0, isFullyVisible);
        return new GameObject("fog").Add<FogOfWarManager>(fog =>
        {
            fog.fowMat = LoadMaterial("fogshape");
            fog.fullyVisibleFowMat = LoadMaterial("fogshape");
            fog.fowCopyMat = LoadMaterial("fogcopy");
            fog.fowCombineMat = cloudMaterial;
            fog.fowHightlightMat = LoadMaterial("foglight");
        });
    }

    [Fact]
    public void Borders_have_the_colours_of_their_territory()
    {
        // Each letter is a colour from left to right through the middle of the map: red, green, blue, or a dot for none.
        var map = TwoVillages.Make(Folder);
        var villages = ShowVillages(map);
        world.resources!.obsoletedAreasColor = Color.Blue;
        villages.SetUnionColor(1, inner: Color.Green, outer: Color.Red);
        villages.ExpandUnion(1, 0, isBase: true, animating: false);
        villages.ExpandUnion(2, 1, isBase: false, animating: false);
        Assert.Equal(".rg.grb.b.", ColorsInRow());      // The second territory is blue, because it has no base.

        // A blinking village without a territory is only visible in the first half of each second.
        villages.CollapseUnion(2, 1, animating: false);
        villages.areaInsts[1].unionId = 1;
        world.borderBlinkCurve = Curve.Straight((0f, 1f), (0.5f, 1f), (0.51f, 0f), (1f, 0f));
        for (var round = 0; round < 2; round++)
        {
            villages.areaInsts[1].isBlinking = true;
            var timeToNextQuarter = 1.25f - (float)(Clock.PreciseRealTime % 1.0);
            Assert.Equal(".rg.grg.gr.", ColorsInRow(timeToNextQuarter));
            Assert.Equal(".rg.gr.", ColorsInRow(0.5f));
            villages.areaInsts[1].isBlinking = false;
            Assert.Equal(".rg.gr.", ColorsInRow());
        }

        // Both villages form one territory, until the second one leaves with an animation.
        villages.ExpandUnion(1, 1, isBase: false, animating: false);
        Assert.Equal(".rg.gr.", ColorsInRow());
        villages.CollapseUnion(1, 1, animating: true);
        GameLoop.Step(0.25f);
        Assert.Equal(0.75f, AreaCollection.drawAnimUnionPB.GetFloat(MapShader.Threshold));
        GameLoop.Step(1f);
        Assert.Equal(".rg.gr.", ColorsInRow());

        // The borders follow a map that is moved.
        var centre = world.LoadMap(0, map.mapAssetPath!, 0, 0, 1)!.worldPivot;
        camera.Transform.Position = new(centre.X, 200f, centre.Y);
        Assert.Equal(".rg.gr.", ColorsInRow());

        string ColorsInRow(float elapsed = 0f)
        {
            GameLoop.Step(elapsed);
            var picture = Shot(world.borderRT);
            var row = new StringBuilder();
            for (var x = 0; x < picture.Width; x++)
            {
                var letter = LetterOf(picture.GetPixel(x, picture.Height / 2));
                if (row.Length == 0 || row[^1] != letter) row.Append(letter);
            }
            return row.ToString();
        }

        static char LetterOf(Color color)
        {
            if (color.R > 0.5f) return color.G > 0.5f ? 'w' : 'r';
            if (color.G > 0.5f) return 'g';
            return color.B > 0.5f ? 'b' : '.';
        }
    }

    [Fact]
    public void Land_of_a_joining_village_changes_first_next_to_the_territory()
    {
        var villages = ShowVillages(TwoVillages.Make(Folder));
        villages.SetUnionColor(1, Color.Red, Color.Red);
        villages.ExpandUnion(1, 0, isBase: true, animating: false);
        villages.ExpandUnion(1, 1, isBase: false, animating: true);
        GameLoop.Step(0.5f);

        // After half of the time, only the first of these positions is red. It lies next to the old border, the others near the new one.
        var picture = Shot(world.borderRT);
        var viewWidth = 2f * world.viewWorldMax.X;
        Assert.Equal([1f, 0f, 0f, 0f, 0f], new[] { 12f, 65f, 70f, 75f, 80f }.Select(RedAt));

        float RedAt(float x) => picture.GetPixel((int)((x / viewWidth + 0.5f) * picture.Width), picture.Height / 2).R;
    }

    [Fact]
    public void Borders_are_drawn_on_the_ground_and_on_the_thumbnail()
    {
        var map = TwoVillages.Make(Folder);
        map.terrainMat = Plain(Color.White);
        var colorMaterial = LoadMaterial("border");
        var opacityMaterial = LoadMaterial("border");
        opacityMaterial.EnableKeyword("ALPHA");
        var unionMaterial = LoadMaterial("borderunion");
        var resources = world.resources!;
        resources.areaBorderMaterial = colorMaterial;
        resources.areaBorderAnimMaterial = colorMaterial;
        resources.areaBorderAnimUnionMaterial = unionMaterial;
        resources.areaBorderAlphaMaterial = opacityMaterial;
        resources.areaBorderAnimAlphaMaterial = opacityMaterial;
        resources.areaBorderAnimUnionAlphaMaterial = unionMaterial;
        resources.areaBorderDilatingMaterial = LoadMaterial("borderdilate");
        resources.areaBorderPostMaterial = LoadMaterial("borderoverlay");
        colorMaterial.SetFloat(MapShader.BorderWidth, 0.9f);

        // The coloured lines are thinner than the border, so they have to be widened.
        world.borderColorScaleCurve = Curve.Constant(10f);
        var villages = world.LoadMapInfo(map).collectionInst!;
        villages.SetUnionColor(1, Color.Red, Color.Red);
        villages.ExpandUnion(1, 0, isBase: true, animating: false);
        camera.Transform.Position = new(-40f, 100f, 0f);
        GameLoop.Step(0f);

        // The border is red on white. Without the widening, it would have a dark edge.
        var picture = Shot(null);
        var row = Enumerable.Range(0, Width).Select(x => picture.GetPixel(x, Height / 2)).ToArray();
        Assert.All(row, static color => Assert.Equal(1f, color.R, 0.05f));
        Assert.InRange(row.Count(static color => color.G < 0.95f), 2, 8);
        Assert.Equal(0.9f, opacityMaterial.GetFloat(MapShader.BorderWidth));

        // Lower the heights for the thumbnail, so that it covers the map.
        map.terrainThumbMat = LoadMaterial("ground");
        map.terrainThumbMat.EnableKeyword("THUMBNAIL");
        map.terrainThumbMat.RenderQueue = 2510;
        world.customThumbHeightMin = 20f;
        world.customThumbHeightMax = 60f;
        Assert.InRange(CountRedPixels(), 1, 8);
        world.showAreaBorder = false;
        Assert.Equal(0, CountRedPixels());

        int CountRedPixels()
        {
            GameLoop.Step(0f);
            var picture = Shot(null);
            var colors = Enumerable.Range(0, Width).Select(x => picture.GetPixel(x, Height / 2));
            return colors.Count(static color => color.R > color.G);
        }
    }

    [Fact]
    public void Ground_covers_the_ocean_and_the_ocean_covers_the_river_banks()
    {
        var map = TwoVillages.Make(Folder);
        map.terrainMat = Plain(Color.Green);
        map.oceanMat = Plain(Color.Blue);
        world.resources!.riverBankMaterial = Plain(Color.Red);
        world.LoadMapInfo(map);
        Assert.Equal(Color.Green, ColorAt(default));
        world.showTerrain = false;
        Assert.Equal(Color.Blue, ColorAt(default));
        world.showOcean = false;
        Assert.Equal(Color.Red, ColorAt(default));
    }

    [Fact]
    public void Fog_is_lifted_from_uncovered_nodes()
    {
        const int MapSize = 32, Half = 16;
        var cloudMaterial = Plain(Color.White);
        var fog = ShowFog(isFullyVisible: false, cloudMaterial);
        Assert.Equal(0f, DrawMask()(Half, Half));

        // The nodes that the server uncovers at the start are visible at once, without gaps between them.
        for (var node = 0; node < MapSize * Half; node++) FogOfWarUtil.fowData.data![node] = true;
        FogOfWarUtil.ResetFogBlockFlags();
        var maskAt = DrawMask();
        for (var node = 0; node < MapSize * Half; node++) Assert.InRange(maskAt(node % MapSize, node / MapSize), 0.95f, 1f);
        Assert.Equal(0f, maskAt(Half, MapSize - 1));

        // The fog fades from nodes that are uncovered later.
        for (var node = 0; node < 5 * 5; node++) FogOfWarUtil.SetAreaFogData(14 + node % 5, 26 + node / 5, 1);
        DrawMask();
        Assert.InRange(DrawMask()(Half, 28), 0.01f, 0.5f);

        // A visit to a dungeon, where no fog is drawn, interrupts the fade. It goes on afterwards.
        world.mapInst!.isDungeon = true;
        for (var frame = 0; frame < 10; frame++) DrawMask();
        world.mapInst.isDungeon = false;
        for (var frame = 0; frame < 10; frame++) DrawMask();
        Assert.Equal(1f, DrawMask()(Half, 28), 0.05f);

        // The effect that lifts the fog gets a copy of the mask that begins five nodes before the given one.
        fog.CopyCurrentFogTexture(new(17, 32), default);
        var copiedBounds = ShaderGlobals.GetVector(MapShader.FogBlockFxBounds);
        Assert.InRange(Vector2.Distance(new(copiedBounds.X, copiedBounds.Y), world.GetPosition(12, 27)), 0f, 1f);

        // A new game starts with a covered map.
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        Assert.Equal(0f, DrawMask()(Half, Half));

        // Draws a frame, and returns a function that reads the mask at a node: 0 is covered, 1 is uncovered.
        Func<int, int, float> DrawMask()
        {
            GameLoop.Step(0.2f);
            var mask = Shot((RenderTexture)cloudMaterial.MainTexture!);
            var bounds = cloudMaterial.GetVector(MapShader.ViewBounds);
            return (x, y) =>
            {
                var positionInMask = (world.GetPosition(x, y) - new Vector2(bounds.X, bounds.Y)) * new Vector2(bounds.Z, bounds.W);
                return mask.GetPixel((int)(positionInMask.X * mask.Width), (int)(positionInMask.Y * mask.Height)).R;
            };
        }
    }

    [Fact]
    public void Map_without_fog_is_surrounded_by_clouds()
    {
        var cloudMaterial = Plain(Color.White);
        ShowFog(isFullyVisible: true, cloudMaterial);
        Vector2[] centreAndEdges = [default, new(-90f, 0f), new(90f, 0f), new(0f, -80f), new(0f, 80f)];
        foreach (var height in (float[])[200f, 500f])
        {
            camera.Transform.Position = new(0f, height, 0f);
            FogOfWarUtil.ResetFogBlockFlags();
            Assert.Equal([0f, 1f, 1f, 1f, 1f], centreAndEdges.Select(position => ColorAt(position).R));
        }
        var mask = Shot((RenderTexture)cloudMaterial.MainTexture!);
        Assert.Equal(1f, mask.GetPixel(mask.Width / 2, mask.Height / 2).R);
        Assert.Equal(0f, mask.GetPixel(0, 0).R);
    }

    [Fact]
    public void Scripts_can_light_up_parts_of_the_fog()
    {
        ShowFog(isFullyVisible: false, Plain(Color.Black));
        FogOfWarUtil.HighlightFogArea(new(-60f, -20f, -10f, 10f), 0);
        FogOfWarUtil.HighlightFogArea(new(20f, 60f, -10f, 10f), 1);
        FogOfWarUtil.SetColorOfHighLightFogArea(Color.Red, 1);
        Assert.Equal((true, true), HasRedAndGreen(new(-40f, 0f)));
        Assert.Equal((false, false), HasRedAndGreen(default));
        Assert.Equal((true, false), HasRedAndGreen(new(40f, 0f)));
        Assert.Equal((false, false), HasRedAndGreen(new(40f, 20f)));

        (bool, bool) HasRedAndGreen(Vector2 position)
        {
            var color = ColorAt(position);
            return (color.R > 0.2f, color.G > 0.2f);
        }
    }

    [Fact]
    public void Height_map_contains_only_the_coast_of_the_map_that_is_shown()
    {
        const int Row = 18;
        int[] coastColumns = [10, 13, 20];
        var plainMap = TwoVillages.Make($"{Folder}/plain");
        var coastMap = TwoVillages.Make(Folder, nodes =>
        {
            foreach (var x in coastColumns)
            {
                nodes.SetNode(x, Row, new() { isCoastline = true }, markDirty: true);
                nodes.SetNode(x + 1, Row, new() { isOcean = true }, markDirty: true);
            }
        });
        var heightMaterial = CreateMaterial(ShowHeightShader);
        plainMap.terrainMat = heightMaterial;
        coastMap.terrainMat = heightMaterial;
        world.resources!.bakeGlobalHeightNormalMat = CreateMaterial(CoastHeightShader);
        world.LoadMapInfo(coastMap);
        Assert.Equal([1f, 1f, 1f, 0f], HeightsAt([.. coastColumns, 17]));
        Assert.Equal(coastColumns.Select(x => world.GetNodeIndex(x + 1, Row)), world.Bakemap.ObstructedNodes);

        // Remove two of the nodes, as if they had left the view.
        foreach (var x in (int[])[10, 20]) world.Bakemap.RemoveHmapNode(new(x, Row));
        world.forceBakeHeight = true;
        Assert.Equal([0f, 1f, 0f], HeightsAt(coastColumns));

        // Another map at the same position does not have the coast of the first one.
        var coastPosition = world.GetPosition(13, Row);
        ResourcesMgr.Instance.AddAsset("plain", plainMap);
        world.LoadMap(1, "plain", 0, 0, -1);
        world.SetCurrentMap(1);
        Assert.Equal(0f, ColorAt(coastPosition).R);

        // With this material, the land is higher than the ocean.
        world.resources.bakeLandHeightMat = LoadMaterial("landheight");
        world.forceBakeHeight = true;
        Assert.InRange(ColorAt(coastPosition).R, 0.1f, 1f);

        IEnumerable<float> HeightsAt(int[] columns) => columns.Select(x => ColorAt(world.GetPosition(x, Row)).R);
    }

    [Fact]
    public void Thumbnail_with_its_highways_is_drawn_over_the_map_from_high_up()
    {
        var mapInfo = TwoVillages.Make(Folder);
        mapInfo.terrainThumbMat = CreateMaterial(MapPositionShader);
        var highwayMaterial = LoadMaterial("ribbon");
        highwayMaterial.SetColor("_Color", Color.Blue);
        highwayMaterial.SetFloat("_Width", 5f);
        world.resources!.thumbnailAreaPathMats = [LoadMaterial("ribbon"), LoadMaterial("ribbon"), highwayMaterial];
        var map = world.LoadMapInfo(mapInfo);

        // At this height, the thumbnail has half of its opacity.
        camera.Transform.Position = new(0f, 425f, 0f);
        AssertColor(new(0.125f, 0.25f, 0f), ColorAt(new(map.worldMin.X / 2f, 0f)));
        AssertColor(new(0.375f, 0.25f, 0f), ColorAt(new(map.worldMax.X / 2f, 0f)));
        Assert.InRange(ColorAt(default).B, 0.2f, 1f);
    }

    [Fact]
    public void Grid_covers_the_whole_view()
    {
        world.resources!.terrainOutline = LoadMaterial("outline");
        world.ShowCampaignGrid(true);
        world.LoadMapInfo(TwoVillages.Make(Folder));
        camera.Transform.Position = new(0f, 60f, 0f);
        GameLoop.Step(0f);
        var picture = Shot(null);
        for (var y = 0; y < Height; y += 8) Assert.Contains(Enumerable.Range(0, Width), x => picture.GetPixel(x, y).R > 0.2f);
    }

    [Fact]
    public void Trench_has_a_sign_across_each_end()
    {
        // The trench runs diagonally through the centre of the map.
        const float End = 20f;
        var map = TwoVillages.Make(Folder);
        var trench = new MapLines();
        foreach (var position in (float[])[-End, 0f, End]) trench.AddPoint(new(position, position), -1);
        map.trenchLines = [trench];
        world.resources!.trenchLineMat = Plain(Color.Black);
        world.resources.thumbnailIconMat = Plain(Color.Red);
        world.thumbnailSpecialPathScale = 1f;
        camera.FieldOfView = 6f;
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);
        world.LoadMapInfo(map);
        foreach (var end in (float[])[-End, End])
        {
            camera.Transform.Position = new(end, 500f, end);
            Assert.Equal(Color.Red, ColorAt(new(end - 3f, end + 3f)));
            Assert.Equal(Color.Black, ColorAt(new(end * 0.8f, end * 0.8f)));
        }
    }

    [Fact]
    public void Highlighted_lines_flow_in_the_direction_of_the_given_cities()
    {
        var admin = new EntityAdmin();
        EntityAdminUtil.Running = admin;
        admin.Init();
        admin.luaMgr.Open();
        admin.luaMgr.luaState!.RunText(
            "luaEntityAdminInst = { ClientMsgUtil = { TrigEvtCheckCameraMode = function(mode) return mode == 3 end } }");
        world.resources!.globalMapCityLineMats = [CreateMaterial(FlowDirectionShader)];
        world.resources.customCityLineMat = CreateMaterial(FlowDirectionShader);
        world.globalMapCityLineRange = [new(0f, 1000f)];
        world.globalMapCurve = Curve.Constant(0f);
        world.globalMapData = new() { cityLines = [CreateLine(0), CreateLine(1), CreateLine(2)] };
        world.LoadMapInfo(TwoVillages.Make(Folder));

        // The first line is highlighted in its own direction, the second one in the opposite direction, and the third one not at all.
        world.UpdateGlobalMapHightlightCity([new(0, 1), new(12, 11)]);
        Assert.Equal([Color.Red, Color.Green, Color.Blue], LineColors());

        // A route is visible even if the lines are hidden.
        world.SetCityLineVisible(false);
        world.ShowCustomCityLines([new(22, 23)], 0f);
        Assert.Equal([Color.Black, Color.Black, Color.Blue], LineColors());
        world.ShowCustomCityLines([], 0f);
        Assert.Equal(Color.Black, LineColors()[2]);

        Color[] LineColors() => [.. Enumerable.Range(0, 3).Select(i => ColorAt(new(0f, i * 30f - 30f)))];

        // The lines lead from city 0 to 1, from 11 to 12, and from 22 to 23.
        static CityLine CreateLine(int i)
        {
            var line = new CityLine { startIdx = i * 11, endIdx = i * 11 + 1, layer = CityLineLayer.Layer11 };
            foreach (var x in (float[])[-40f, 0f, 40f]) line.AddPoint(new(x, i * 30f - 30f), -1);
            return line;
        }
    }
}
