using System.Text;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests the pixels of the world map, mostly with the real shaders from the folder "sample". The camera looks straight down on a map with
/// two villages. The centre of the map is the origin, and its edges are about 80 units away.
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

    /// <summary>Creates the world without a map, and a camera that looks straight down from a height of 200.</summary>
    public MapPictureTests()
    {
        GameLayers.Define();
        camera.IsMain = true;
        camera.Orthographic = false;
        camera.Far = 1000f;
        camera.Transform.SetPlace(new(0f, 200f, 0f), Rotation.Euler(90f, 0f, 0f));
        World2D.InitHexgonMap(width: 32, height: 32, gridInnerRadius: 2.5f);
        world = new GameObject("world").Add<World2D>();

        // With this setting, the thumbnail of the map appears only above a height of 400. The camera is lower, so it sees the map.
        world.enableCustomThumbHeight = true;
        // Show the borders of territories at every height. With the default curve, they would be transparent.
        world.borderFadeCurve = Curve.Constant(1f);
        world.resources = world.Object.Add<WorldResources>();
    }

    /// <summary>Creates a material with a shader from the folder "sample".</summary>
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

    /// <summary>Shows a map, and renders the borders of its territories to a single texture.</summary>
    AreaCollectionInstance ShowVillages(MapInfo map)
    {
        var resources = world.resources!;
        resources.areaBorderMaterial = LoadMaterial("border");
        resources.areaBorderAnimMaterial = LoadMaterial("border");
        resources.areaBorderAnimMaterial.EnableKeyword("JOINING");
        resources.areaBorderAnimUnionMaterial = LoadMaterial("borderunion");
        resources.areaBorderGradientMaterial = LoadMaterial("bordergradient");

        // When a village joins or leaves a territory, the changed part of its land grows from 0 to 1 within one second. The brightness of
        // the land stays at 1.
        world.unionBorderThreshold = Curve.Straight((0f, 0f), (1f, 1f));
        world.unionAreaMultiplier = Curve.Constant(1f);
        var villages = world.LoadMapInfo(map).collectionInst!;

        // The world starts in this frame, and creates separate textures for the colours and the opacity of the borders. Replace them by a
        // single one, which holds both.
        GameLoop.Step(0f);
        const int OneTexture = 0;
        world.InitBorderRender(OneTexture, downScale: 1);
        return villages;
    }

    /// <summary>Shows a map that is completely covered by fog, or has no fog.</summary>
    /// <param name="cloudMaterial">Draws the clouds. The texture of this material is the mask of the fog.</param>
    FogOfWarManager ShowFog(bool isFullyVisible, Material cloudMaterial)
    {
        world.LoadMapInfo(TwoVillages.Make(Folder));
        MapMgr.Instance.CreateMapArea();
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, isFullyVisible);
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
        // Each letter is a colour from left to right through the middle of the map: red, green, blue, or a dot for none. Land is surrounded
        // by a red line on the outside and a green one on the inside, so ".rg.gr." is a single piece of land. Land without a base has only
        // blue lines.
        const string OnePiece = ".rg.gr.", PieceWithBaseAndPieceWithout = ".rg.grb.b.", TwoPieces = ".rg.grg.gr.";
        const int Player = 1, OtherPlayer = 2;
        var map = TwoVillages.Make(Folder);
        var villages = ShowVillages(map);
        world.resources!.obsoletedAreasColor = Color.Blue;
        villages.SetUnionColor(Player, inner: Color.Green, outer: Color.Red);
        villages.ExpandUnion(Player, areaIdx: 0, isBase: true, animating: false);
        villages.ExpandUnion(OtherPlayer, areaIdx: 1, isBase: false, animating: false);
        Assert.Equal(PieceWithBaseAndPieceWithout, ColorsInRow());

        // A blinking village without a territory is only visible in the first half of each second, here in the colours of the first player.
        villages.CollapseUnion(OtherPlayer, areaIdx: 1, animating: false);
        villages.areaInsts[1].unionId = Player;
        world.borderBlinkCurve = Curve.Straight((0f, 1f), (0.5f, 1f), (0.51f, 0f), (1f, 0f));
        for (var round = 0; round < 2; round++)
        {
            // Look at the map a quarter of a second after a full second, half a second later, and after the blinking has stopped.
            villages.areaInsts[1].isBlinking = true;
            var timeToNextQuarter = 1.25f - (float)(Clock.PreciseRealTime % 1.0);
            Assert.Equal(TwoPieces, ColorsInRow(timeToNextQuarter));
            Assert.Equal(OnePiece, ColorsInRow(0.5f));
            villages.areaInsts[1].isBlinking = false;
            Assert.Equal(OnePiece, ColorsInRow());
        }

        // A village that blinks for no player has the neutral colour, which is white, even if there is a player with the id 0.
        const string OnePieceAndWhiteVillage = ".rg.grw.w.";
        villages.SetUnionColor(unionId: 0, inner: Color.Green, outer: Color.Red);
        villages.areaInsts[1].unionId = 0;
        villages.areaInsts[1].isBlinking = true;
        // With an empty or a constant curve, the brightness does not change.
        foreach (var curve in (Curve[])[new(), Curve.Constant(1f)])
        {
            world.borderBlinkCurve = curve;
            Assert.Equal(OnePieceAndWhiteVillage, ColorsInRow());
        }
        villages.areaInsts[1].isBlinking = false;

        // Both villages form one territory, until the second one leaves with an animation. After a quarter of its time, three quarters of
        // the land that leaves still have the colours of the territory.
        villages.ExpandUnion(Player, areaIdx: 1, isBase: false, animating: false);
        Assert.Equal(OnePiece, ColorsInRow());
        villages.CollapseUnion(Player, areaIdx: 1, animating: true);
        GameLoop.Step(0.25f);
        Assert.Equal(0.75f, AreaCollection.drawAnimUnionPB.GetFloat(MapShader.Threshold));
        GameLoop.Step(1f);
        Assert.Equal(OnePiece, ColorsInRow());

        // The borders follow a map that is moved. The load type selects its new position.
        var centre = world.LoadMap(id: 0, map.mapAssetPath!, pivotX: 0, pivotY: 0, loadType: 1)!.worldPivot;
        camera.Transform.Position = new(centre.X, 200f, centre.Y);
        Assert.Equal(OnePiece, ColorsInRow());

        // Advances the time, and returns the colours of the border texture. Neighbouring pixels of the same colour give a single letter.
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
        // The second village, which covers the right half of the map, joins the territory of the first one. The animation takes one second.
        const int Player = 1;
        var villages = ShowVillages(TwoVillages.Make(Folder));
        villages.SetUnionColor(Player, inner: Color.Red, outer: Color.Red);
        villages.ExpandUnion(Player, areaIdx: 0, isBase: true, animating: false);
        villages.ExpandUnion(Player, areaIdx: 1, isBase: false, animating: true);
        GameLoop.Step(0.5f);

        // The village reaches from the old border of the territory, near x = 0, to the right edge of the map, near x = 80. After half of
        // the time, only the left part of the village is red. The first of these positions lies there.
        var picture = Shot(world.borderRT);
        var viewWidth = 2f * world.viewWorldMax.X;
        Assert.Equal([1f, 0f, 0f, 0f, 0f], new[] { 12f, 65f, 70f, 75f, 80f }.Select(RedAt));

        // Returns the red of the border texture at a position on the x axis. The texture covers the ground in view.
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

        // A border is drawn to two textures: its colour to one, and its opacity to the other. Here the coloured line has only a quarter of
        // the width of the opaque one. So the world has to spread the colour to the edges of the border, which would be dark otherwise.
        world.borderColorScaleCurve = Curve.Constant(world.borderScale / 4f);
        var villages = world.LoadMapInfo(map).collectionInst!;
        villages.SetUnionColor(unionId: 1, inner: Color.Red, outer: Color.Red);
        villages.ExpandUnion(unionId: 1, areaIdx: 0, isBase: true, animating: false);

        // Look at the first village, which covers the left half of the map.
        camera.Transform.Position = new(-40f, 100f, 0f);
        GameLoop.Step(0f);

        // The border is red on the white ground, and a few pixels wide. Red and white pixels both have the full amount of red, and a dark
        // edge would have less.
        var screenshot = Shot(null);
        var row = Enumerable.Range(0, Width).Select(x => screenshot.GetPixel(x, Height / 2)).ToArray();
        Assert.All(row, static color => Assert.Equal(1f, color.R, 0.05f));
        Assert.InRange(row.Count(static color => color.G < 0.95f), 2, 8);

        // The material for the opacity has taken over the width of the border.
        Assert.Equal(0.9f, opacityMaterial.GetFloat(MapShader.BorderWidth));

        // Lower the heights between which the thumbnail appears, so that the camera at a height of 100 sees the thumbnail instead of the
        // map.
        map.terrainThumbMat = LoadMaterial("ground");
        map.terrainThumbMat.EnableKeyword("THUMBNAIL");
        map.terrainThumbMat.RenderQueue = 2510;         // The thumbnail is drawn after the map, so that it covers the map.
        world.customThumbHeightMin = 20f;
        world.customThumbHeightMax = 60f;
        Assert.InRange(CountRedPixels(), 1, 8);
        world.showAreaBorder = false;
        Assert.Equal(0, CountRedPixels());

        int CountRedPixels()
        {
            GameLoop.Step(0f);
            var screenshot = Shot(null);
            var colors = Enumerable.Range(0, Width).Select(x => screenshot.GetPixel(x, Height / 2));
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

        // The ground is green, the ocean blue, and the river banks red. Remove the layers one by one.
        Assert.Equal(Color.Green, ColorAt(default));
        world.showTerrain = false;
        Assert.Equal(Color.Blue, ColorAt(default));
        world.showOcean = false;
        Assert.Equal(Color.Red, ColorAt(default));
    }

    [Fact]
    public void Fog_is_lifted_from_uncovered_nodes()
    {
        const int MapSize = 32, Half = MapSize / 2;
        const float Covered = 0f, Uncovered = 1f;
        Texture2D? mask = null;
        var cloudMaterial = Plain(Color.White);
        var fog = ShowFog(isFullyVisible: false, cloudMaterial);
        DrawFrame();
        Assert.Equal(Covered, MaskAt(Half, Half));

        // The server uncovers the lower half of the map at the start. Its nodes are visible at once, without gaps between them.
        for (var node = 0; node < MapSize * Half; node++) FogOfWarUtil.fowData.data![node] = true;
        FogOfWarUtil.ResetFogBlockFlags();
        DrawFrame();
        for (var node = 0; node < MapSize * Half; node++) Assert.InRange(MaskAt(node % MapSize, node / MapSize), 0.95f, Uncovered);
        Assert.Equal(Covered, MaskAt(Half, MapSize - 1));

        // The fog fades from nodes that are uncovered later. Here these are 5 x 5 nodes around node (16, 28).
        const int FadingRow = 28;
        for (var y = FadingRow - 2; y <= FadingRow + 2; y++)
            for (var x = Half - 2; x <= Half + 2; x++)
                FogOfWarUtil.SetAreaFogData(x, y, value: 1);

        // The fade takes one second and begins slowly. A frame takes 0.2 seconds, so the fade has only begun after two frames.
        DrawFrame();
        DrawFrame();
        Assert.InRange(MaskAt(Half, FadingRow), 0.01f, 0.5f);

        // A visit to a dungeon, where no fog is drawn, interrupts the fade. Afterwards, the fade goes on. Eleven frames are more than
        // enough for the rest of it.
        world.mapInst!.isDungeon = true;
        for (var frame = 0; frame < 10; frame++) DrawFrame();
        world.mapInst.isDungeon = false;
        for (var frame = 0; frame < 11; frame++) DrawFrame();
        Assert.Equal(Uncovered, MaskAt(Half, FadingRow), 0.05f);

        // The effect that lifts the fog gets a copy of a part of the mask. This part begins five nodes and a few pixels before minCoord. It
        // always has the same size, so maxCoord has no effect.
        const int Margin = 5;
        fog.CopyCurrentFogTexture(minCoord: new(17, 32), maxCoord: default);
        var copiedBounds = ShaderGlobals.GetVector(MapShader.FogBlockFxBounds);
        var expectedCorner = world.GetPosition(17 - Margin, 32 - Margin);
        Assert.InRange(Vector2.Distance(new(copiedBounds.X, copiedBounds.Y), expectedCorner), 0f, 1f);

        // A new game starts with a covered map.
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: false);
        DrawFrame();
        Assert.Equal(Covered, MaskAt(Half, Half));

        // Draws a frame, and copies the mask of the fog. The fog fades within one second, so this frame advances a fade by a fifth.
        void DrawFrame()
        {
            GameLoop.Step(0.2f);
            mask = Shot((RenderTexture)cloudMaterial.MainTexture!);
        }

        float MaskAt(int x, int y)
        {
            // The bounds are the ground that the mask covers: its minimum corner, and 1 divided by its size.
            var bounds = cloudMaterial.GetVector(MapShader.ViewBounds);
            var corner = new Vector2(bounds.X, bounds.Y);
            var inverseSize = new Vector2(bounds.Z, bounds.W);
            var positionInMask = (world.GetPosition(x, y) - corner) * inverseSize;
            return mask!.GetPixel((int)(positionInMask.X * mask.Width), (int)(positionInMask.Y * mask.Height)).R;
        }
    }

    [Fact]
    public void Map_without_fog_is_surrounded_by_clouds()
    {
        // The clouds are white, and the ground is black. The last four positions lie just outside of the map. From a height of 200, the
        // camera sees the map, and from 500 its thumbnail. Both need clouds, which are drawn to different layers.
        var cloudMaterial = Plain(Color.White);
        ShowFog(isFullyVisible: true, cloudMaterial);
        Vector2[] centreAndEdges = [default, new(-90f, 0f), new(90f, 0f), new(0f, -80f), new(0f, 80f)];
        foreach (var height in (float[])[200f, 500f])
        {
            camera.Transform.Position = new(0f, height, 0f);
            FogOfWarUtil.ResetFogBlockFlags();
            Assert.Equal([0f, 1f, 1f, 1f, 1f], centreAndEdges.Select(position => ColorAt(position).R));
        }

        // In the mask, the map is uncovered, and its surroundings are covered.
        var mask = Shot((RenderTexture)cloudMaterial.MainTexture!);
        Assert.Equal(1f, mask.GetPixel(mask.Width / 2, mask.Height / 2).R);
        Assert.Equal(0f, mask.GetPixel(0, 0).R);
    }

    [Fact]
    public void Scripts_can_light_up_parts_of_the_fog()
    {
        // The fog is black. The first light, from x = -60 to x = -20, keeps its default colour, which is white. The second one, from x = 20
        // to x = 60, is red. Both reach from z = -10 to z = 10.
        ShowFog(isFullyVisible: false, Plain(Color.Black));
        FogOfWarUtil.HighlightFogArea(new(-60f, -20f, -10f, 10f), index: 0);
        FogOfWarUtil.HighlightFogArea(new(20f, 60f, -10f, 10f), index: 1);
        FogOfWarUtil.SetColorOfHighLightFogArea(Color.Red, index: 1);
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
        // Each node of the coast has a node of the ocean to its right.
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

        // The coast is white (1) in the height map, and a node without coast, such as the one in column 17, is black (0).
        Assert.Equal([1f, 1f, 1f, 0f], HeightsAt([.. coastColumns, 17]));

        // Units can cross the coast, but not the ocean, which lies one column to the right of each coastal node.
        Assert.Equal(coastColumns.Select(x => world.GetNodeIndex(x + 1, Row)), world.Bakemap.ObstructedNodes);

        // Remove two of the nodes from the height map, as if they had left the view.
        foreach (var x in (int[])[10, 20]) world.Bakemap.RemoveHmapNode(new(x, Row));
        world.forceBakeHeight = true;
        Assert.Equal([0f, 1f, 0f], HeightsAt(coastColumns));

        // Another map at the same position does not have the coast of the first one. The load type -1 selects no special position, so the
        // map is centred on the origin like the first one.
        var coastPosition = world.GetPosition(13, Row);
        ResourcesMgr.Instance.AddAsset("plain", plainMap);
        world.LoadMap(id: 1, "plain", pivotX: 0, pivotY: 0, loadType: -1);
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

        // The last of these materials is for highways.
        world.resources!.thumbnailAreaPathMats = [LoadMaterial("ribbon"), LoadMaterial("ribbon"), highwayMaterial];
        var map = world.LoadMapInfo(mapInfo);

        // The thumbnail appears between the heights 400 and 450, so it has half of its opacity here. Its red and green are the position on
        // the map, from 0 to 1. The positions below are a quarter and three quarters of the map's width away from its left edge.
        const float Opacity = 0.5f;
        camera.Transform.Position = new(0f, 425f, 0f);
        AssertColor(new(0.25f * Opacity, 0.5f * Opacity, 0f), ColorAt(new(map.worldMin.X / 2f, 0f)));
        AssertColor(new(0.75f * Opacity, 0.5f * Opacity, 0f), ColorAt(new(map.worldMax.X / 2f, 0f)));

        // A blue highway runs through the centre of the map.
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

        // Every row of the picture contains an outline. Check every eighth row.
        var screenshot = Shot(null);
        for (var y = 0; y < Height; y += 8) Assert.Contains(Enumerable.Range(0, Width), x => screenshot.GetPixel(x, y).R > 0.2f);
    }

    [Fact]
    public void Trench_has_a_sign_across_each_end()
    {
        // The trench runs diagonally through the centre of the map, from (-20, -20) to (20, 20). The index -1 appends a point.
        const float End = 20f;
        var map = TwoVillages.Make(Folder);
        var trench = new MapLines();
        foreach (var position in (float[])[-End, 0f, End]) trench.AddPoint(new(position, position), idx: -1);
        map.trenchLines = [trench];
        world.resources!.trenchLineMat = Plain(Color.Black);
        world.resources.thumbnailIconMat = Plain(Color.Red);
        world.thumbnailSpecialPathScale = 1f;

        // Show the trench for the next 100 seconds. Trenches are only visible from high up, so a narrow field of view is needed to see
        // details.
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);
        camera.FieldOfView = 6f;
        world.LoadMapInfo(map);

        // The trench is black. At each end, a red sign lies across it, like the bar of the letter T. The first position lies on the sign,
        // beside the trench. The second one lies on the trench, before the sign.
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
        // The scripts report that the global map is shown, which is camera mode 3.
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

        // The shader of this test draws a line red if it flows from its start to its end, green if it flows back, and blue if it does not
        // flow. The first line, from city 0 to 1, is highlighted in its own direction. The second one, from city 11 to 12, is highlighted
        // in the opposite direction, and the third one not at all.
        world.UpdateGlobalMapHightlightCity([new(0, 1), new(12, 11)]);
        Assert.Equal([Color.Red, Color.Green, Color.Blue], LineColors());

        // A route is visible even if the lines are hidden. It does not flow, so it is blue. Here the route consists of the third line,
        // which leads from city 22 to 23.
        world.SetCityLineVisible(false);
        world.ShowCustomCityLines([new(22, 23)], time: 0f);
        Assert.Equal([Color.Black, Color.Black, Color.Blue], LineColors());
        world.ShowCustomCityLines(pairs: null, time: 0f);
        Assert.Equal(Color.Black, LineColors()[2]);

        Color[] LineColors() => [.. Enumerable.Range(0, 3).Select(i => ColorAt(new(0f, PositionOf(i))))];

        // The lines run from left to right, one above the other.
        static float PositionOf(int i) => i * 30f - 30f;

        // The lines lead from city 0 to 1, from 11 to 12, and from 22 to 23.
        static CityLine CreateLine(int i)
        {
            var line = new CityLine { startIdx = i * 11, endIdx = i * 11 + 1, layer = CityLineLayer.Layer11 };
            foreach (var x in (float[])[-40f, 0f, 40f]) line.AddPoint(new(x, PositionOf(i)), idx: -1);
            return line;
        }
    }
}
