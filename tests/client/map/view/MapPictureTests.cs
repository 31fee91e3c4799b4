using System.Text;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The map as the player sees it, drawn with the shaders of the sample.</summary>
public sealed class MapPictureTests : DrawingTest
{
    /// <summary>Raises a node of the coast.</summary>
    const string Coast = """
        { "name": "Test/Coast", "include": ["./map.glsl"], "depthTest": "always", "cull": "off" }

        #vertex
        PER_INSTANCE vec4 _Trans;
        void main() { gl_Position = onTarget(vec4(_BoundsMin.xz, _BoundsSizeInv.xz), middleOf(_Trans.xy) + position.xz); }

        #fragment
        void main() { result = vec4(1.0); }
        """;

    /// <summary>Shows how high the ground is.</summary>
    const string Heights = """
        { "name": "Test/Heights", "include": ["./map.glsl"], "cull": "off" }

        VARYING vec2 at;

        #vertex
        void main()
        {
            vec3 place = toWorld(position);
            at = within(vec4(_BoundsMin.xz, _BoundsSizeInv.xz), place.xz);
            gl_Position = projection * view * vec4(place, 1.0);
        }

        #fragment
        uniform sampler2D _HeightTex;
        void main() { result = texture(_HeightTex, at).rrrr; }
        """;

    /// <summary>Has another colour at each place of the map.</summary>
    const string Picture = """
        { "name": "Test/Picture", "include": ["./map.glsl"], "queue": 1900, "cull": "off" }

        VARYING vec2 at;

        #vertex
        void main()
        {
            vec3 place = toWorld(position);
            at = within(_WorldBounds, place.xz);
            gl_Position = projection * view * vec4(place, 1.0);
        }

        #fragment
        uniform float _Alpha;
        void main() { result = vec4(at, 0.0, 1.0) * _Alpha; }
        """;

    /// <summary>Blue where a line rests, red and green where it flows onwards and back.</summary>
    const string Flow = """
        { "name": "Test/Flow", "include": ["./map.glsl"], "cull": "off", "properties": { "_FlowSpeed": 0 } }

        #vertex
        void main()
        {
            vec3 place = toWorld(position);
            place.xz += vec2(normal.y, -normal.x) * 5.0;
            gl_Position = projection * view * vec4(place, 1.0);
        }

        #fragment
        uniform float _FlowSpeed;
        void main() { result = vec4(_FlowSpeed < 0.0, _FlowSpeed > 0.0, _FlowSpeed == 0.0, 1.0); }
        """;

    static readonly string shaders = Path.Combine(SampleFonts.Sample, "assets/modules/terrainsystem/renderresources");

    readonly Camera eye = AddCamera();
    readonly World2D world;

    public MapPictureTests()
    {
        GameLayers.Define();
        (eye.IsMain, eye.Orthographic, eye.Far) = (true, false, 1000f);
        eye.Transform.SetPlace(new(0f, 200f, 0f), Rotation.Euler(90f, 0f, 0f));
        World2D.InitHexgonMap(32, 32, 2.5f);
        world = new GameObject("world").Add<World2D>();
        (world.enableCustomThumbHeight, world.borderFadeCurve) = (true, Curve.Constant(1f));
        world.resources = world.Object.Add<WorldResources>();
    }

    static Material Load(string name) => Make(File.ReadAllText($"{shaders}/{name}.shader"));
    static Material Make(string shader) => new(Shader.Load(Encoding.UTF8.GetBytes(shader), "test", text => File.ReadAllText(Path.Combine(shaders, text)))!);

    Color Seen(Vector2 place)
    {
        GameLoop.Step(0f);
        var seen = eye.WorldToViewport(new(place.X, 0f, place.Y));
        return Pixel((int)(seen.X * Width), (int)(seen.Y * Height));
    }

    /// <summary>The villages of a map whose borders are drawn into one target. Land changes hands within a second.</summary>
    AreaCollectionInstance ShowLand(MapInfo map)
    {
        var look = world.resources!;
        (look.areaBorderMaterial, look.areaBorderAnimMaterial) = (Load("border"), Load("border"));
        look.areaBorderAnimMaterial.EnableKeyword("JOINING");
        (look.areaBorderAnimUnionMaterial, look.areaBorderGradientMaterial) = (Load("borderunion"), Load("bordergradient"));
        (world.unionBorderThreshold, world.unionAreaMultiplier) = (Curve.Straight((0f, 0f), (1f, 1f)), Curve.Constant(1f));
        var land = world.LoadMapInfo(map).collectionInst!;
        GameLoop.Step(0f);
        world.InitBorderRender(0, 1);
        return land;
    }

    /// <summary>A map that is all covered, or all open.</summary>
    FogOfWarManager ShowFog(bool isOpen, Material cloud)
    {
        world.LoadMapInfo(TwoVillages.Make(Folder));
        MapMgr.Instance.CreateMapArea();
        FogOfWarUtil.InitFogOfWarData(0, isOpen);
        return new GameObject("fog").Add<FogOfWarManager>(fog =>
            (fog.fowMat, fog.fullyVisibleFowMat, fog.fowCopyMat, fog.fowCombineMat, fog.fowHightlightMat) = (Load("fogshape"), Load("fogshape"), Load("fogcopy"), cloud, Load("foglight")));
    }

    [Fact]
    public void Territories_are_framed_in_their_colours()
    {
        var map = TwoVillages.Make(Folder);
        var land = ShowLand(map);
        world.resources!.obsoletedAreasColor = Color.Blue;
        land.SetUnionColor(1, inner: Color.Green, outer: Color.Red);
        land.ExpandUnion(1, 0, isBase: true, animating: false);
        land.ExpandUnion(2, 1, isBase: false, animating: false);
        Assert.Equal(".rg.grb.b.", Row());      // the second has no base

        land.CollapseUnion(2, 1, animating: false);
        land.areaInsts[1].unionId = 1;
        // lit for the first half of each second
        world.borderBlinkCurve = Curve.Straight((0f, 1f), (0.5f, 1f), (0.51f, 0f), (1f, 0f));
        for (var round = 0; round < 2; round++)
        {
            land.areaInsts[1].isBlinking = true;
            Assert.Equal((".rg.grg.gr.", ".rg.gr."), (Row(1.25f - (float)(Clock.PreciseRealTime % 1.0)), Row(0.5f)));
            land.areaInsts[1].isBlinking = false;
            Assert.Equal(".rg.gr.", Row());
        }

        land.ExpandUnion(1, 1, isBase: false, animating: false);
        Assert.Equal(".rg.gr.", Row());
        land.CollapseUnion(1, 1, animating: true);
        GameLoop.Step(0.25f);
        Assert.Equal(0.75f, AreaCollection.drawAnimUnionPB.GetFloat(MapShader.Threshold));
        GameLoop.Step(1f);
        Assert.Equal(".rg.gr.", Row());

        // the same map in another place
        var place = world.LoadMap(0, map.mapAssetPath!, 0, 0, 1)!.worldPivot;
        eye.Transform.Position = new(place.X, 200f, place.Y);
        Assert.Equal(".rg.gr.", Row());

        // the colours from left to right through the middle of the map
        string Row(float elapsed = 0f)
        {
            GameLoop.Step(elapsed);
            var picture = Shot(world.borderRT);
            StringBuilder row = new();
            for (var x = 0; x < picture.Width; x++)
            {
                var color = picture.GetPixel(x, picture.Height / 2);
                var letter = color.R > 0.5f ? color.G > 0.5f ? 'w' : 'r' : color.G > 0.5f ? 'g' : color.B > 0.5f ? 'b' : '.';
                if (row.Length == 0 || row[^1] != letter) row.Append(letter);
            }
            return row.ToString();
        }
    }

    [Fact]
    public void Land_that_joins_fills_from_its_neighbours()
    {
        var land = ShowLand(TwoVillages.Make(Folder));
        land.SetUnionColor(1, Color.Red, Color.Red);
        land.ExpandUnion(1, 0, isBase: true, animating: false);
        land.ExpandUnion(1, 1, isBase: false, animating: true);
        GameLoop.Step(0.5f);
        // near the old border, and far from it up to the new one
        var (picture, view) = (Shot(world.borderRT), 2f * world.viewWorldMax.X);
        Assert.Equal([1f, 0f, 0f, 0f, 0f], new[] { 12f, 65f, 70f, 75f, 80f }.Select(x => picture.GetPixel((int)((x / view + 0.5f) * picture.Width), picture.Height / 2).R));
    }

    [Fact]
    public void Borders_lie_on_the_ground()
    {
        var (map, look) = (TwoVillages.Make(Folder), world.resources!);
        map.terrainMat = Plain(Color.White);
        Material border = Load("border"), alpha = Load("border"), union = Load("borderunion");
        alpha.EnableKeyword("ALPHA");
        (look.areaBorderMaterial, look.areaBorderAnimMaterial, look.areaBorderAnimUnionMaterial) = (border, border, union);
        (look.areaBorderAlphaMaterial, look.areaBorderAnimAlphaMaterial, look.areaBorderAnimUnionAlphaMaterial) = (alpha, alpha, union);
        (look.areaBorderDilatingMaterial, look.areaBorderPostMaterial) = (Load("borderdilate"), Load("borderoverlay"));
        border.SetFloat(MapShader.BorderWidth, 0.9f);
        // the colours are thinner than the border, and grow to fill it
        world.borderColorScaleCurve = Curve.Constant(10f);
        var land = world.LoadMapInfo(map).collectionInst!;
        land.SetUnionColor(1, Color.Red, Color.Red);
        land.ExpandUnion(1, 0, isBase: true, animating: false);
        eye.Transform.Position = new(-40f, 100f, 0f);
        GameLoop.Step(0f);
        var picture = Shot(null);
        // red on white, without a dark rim
        var row = Enumerable.Range(0, Width).Select(x => picture.GetPixel(x, Height / 2)).ToArray();
        Assert.All(row, static color => Assert.Equal(1f, color.R, 0.05f));
        Assert.InRange(row.Count(static color => color.G < 0.95f), 2, 8);
        Assert.Equal(0.9f, alpha.GetFloat(MapShader.BorderWidth));

        // on the picture of the map, too
        map.terrainThumbMat = Load("ground");
        map.terrainThumbMat.EnableKeyword("THUMBNAIL");
        map.terrainThumbMat.RenderQueue = 2510;
        (world.customThumbHeightMin, world.customThumbHeightMax) = (20f, 60f);
        Assert.InRange(Red(), 1, 8);
        world.showAreaBorder = false;
        Assert.Equal(0, Red());

        int Red()
        {
            GameLoop.Step(0f);
            var picture = Shot(null);
            return Enumerable.Range(0, Width).Count(x => picture.GetPixel(x, Height / 2) is var color && color.R > color.G);
        }
    }

    [Fact]
    public void The_land_lies_in_the_sea()
    {
        var map = TwoVillages.Make(Folder);
        (map.terrainMat, map.oceanMat, world.resources!.riverBankMaterial) = (Plain(Color.Green), Plain(Color.Blue), Plain(Color.Red));
        world.LoadMapInfo(map);
        Assert.Equal(Color.Green, Seen(default));
        world.showTerrain = false;
        Assert.Equal(Color.Blue, Seen(default));
        world.showOcean = false;
        Assert.Equal(Color.Red, Seen(default));     // banks, which reach below it
    }

    [Fact]
    public void What_is_uncovered_comes_out_of_the_fog()
    {
        const int width = 32, half = 16;
        var cloud = Plain(Color.White);
        var fog = ShowFog(isOpen: false, cloud);
        Assert.Equal(0f, Look()(half, half));
        // what the server has told is open at once, and has no holes
        for (var node = 0; node < width * half; node++) FogOfWarUtil.fowData.data![node] = true;
        FogOfWarUtil.ResetFogBlockFlags();
        var told = Look();
        for (var node = 0; node < width * half; node++) Assert.InRange(told(node % width, node / width), 0.95f, 1f);
        Assert.Equal(0f, told(half, width - 1));

        for (var node = 0; node < 5 * 5; node++) FogOfWarUtil.SetAreaFogData(14 + node % 5, 26 + node / 5, 1);
        Look();
        Assert.InRange(Look()(half, 28), 0.01f, 0.5f);
        // who is in a dungeon meanwhile sees the rest when he is back
        world.mapInst!.isDungeon = true;
        for (var frame = 0; frame < 10; frame++) Look();
        world.mapInst.isDungeon = false;
        for (var frame = 0; frame < 10; frame++) Look();
        Assert.Equal(1f, Look()(half, 28), 0.05f);
        // an effect that lifts the fog keeps a window of it, which begins before the first node
        fog.CopyCurrentFogTexture(new(17, 32), default);
        var window = ShaderGlobals.GetVector(MapShader.FogBlockFxBounds);
        Assert.InRange(Vector2.Distance(new(window.X, window.Y), world.GetPosition(12, 27)), 0f, 1f);

        // the next game begins in the dark
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        Assert.Equal(0f, Look()(half, half));

        // what the mask has at a node
        Func<int, int, float> Look()
        {
            GameLoop.Step(0.2f);
            var (mask, bounds) = (Shot((RenderTexture)cloud.MainTexture!), cloud.GetVector(MapShader.ViewBounds));
            return (x, y) =>
            {
                var at = (world.GetPosition(x, y) - new Vector2(bounds.X, bounds.Y)) * new Vector2(bounds.Z, bounds.W);
                return mask.GetPixel((int)(at.X * mask.Width), (int)(at.Y * mask.Height)).R;
            };
        }
    }

    [Fact]
    public void An_open_map_lies_in_a_ring_of_fog_at_any_height()
    {
        var cloud = Plain(Color.White);
        ShowFog(isOpen: true, cloud);
        Vector2[] places = [default, new(-90f, 0f), new(90f, 0f), new(0f, -80f), new(0f, 80f)];
        foreach (var height in (float[])[200f, 500f])
        {
            eye.Transform.Position = new(0f, height, 0f);
            FogOfWarUtil.ResetFogBlockFlags();
            Assert.Equal([0f, 1f, 1f, 1f, 1f], places.Select(place => Seen(place).R));
        }
        var mask = Shot((RenderTexture)cloud.MainTexture!);
        Assert.Equal((1f, 0f), (mask.GetPixel(mask.Width / 2, mask.Height / 2).R, mask.GetPixel(0, 0).R));
    }

    [Fact]
    public void Scripts_light_up_parts_of_the_fog()
    {
        ShowFog(isOpen: false, Plain(Color.Black));
        FogOfWarUtil.HighlightFogArea(new(-60f, -20f, -10f, 10f), 0);
        FogOfWarUtil.HighlightFogArea(new(20f, 60f, -10f, 10f), 1);
        FogOfWarUtil.SetColorOfHighLightFogArea(Color.Red, 1);
        Assert.Equal([(true, true), (false, false), (true, false), (false, false)], new Vector2[] { new(-40f, 0f), default, new(40f, 0f), new(40f, 20f) }.Select(Lit));

        (bool, bool) Lit(Vector2 place)
        {
            var color = Seen(place);
            return (color.R > 0.2f, color.G > 0.2f);
        }
    }

    [Fact]
    public void The_coast_has_its_height_on_its_own_map_only()
    {
        const int row = 18;
        int[] columns = [10, 13, 20];
        MapInfo plain = TwoVillages.Make($"{Folder}/plain"), coast = TwoVillages.Make(Folder, nodes =>
        {
            foreach (var x in columns)
            {
                nodes.SetNode(x, row, new() { isCoastline = true }, markDirty: true);
                nodes.SetNode(x + 1, row, new() { isOcean = true }, markDirty: true);
            }
        });
        plain.terrainMat = coast.terrainMat = Make(Heights);
        world.resources!.bakeGlobalHeightNormalMat = Make(Coast);
        world.LoadMapInfo(coast);
        Assert.Equal([1f, 1f, 1f, 0f], Shown([.. columns, 17]));
        Assert.Equal(columns.Select(x => world.GetNodeIndex(x + 1, row)), world.Bakemap.ObstructedNodes);
        // some leave the view
        foreach (var x in (int[])[10, 20]) world.Bakemap.RemoveHmapNode(new(x, row));
        world.forceBakeHeight = true;
        Assert.Equal([0f, 1f, 0f], Shown(columns));
        var last = world.GetPosition(13, row);
        ResourcesMgr.Instance.AddAsset("plain", plain);
        world.LoadMap(1, "plain", 0, 0, -1);
        world.SetCurrentMap(1);
        Assert.Equal(0f, Seen(last).R);
        // land rises above the sea
        (world.resources.bakeLandHeightMat, world.forceBakeHeight) = (Load("landheight"), true);
        Assert.InRange(Seen(last).R, 0.1f, 1f);

        IEnumerable<float> Shown(int[] at) => at.Select(x => Seen(world.GetPosition(x, row)).R);
    }

    [Fact]
    public void From_high_up_the_picture_of_the_map_comes_over_it()
    {
        var map = TwoVillages.Make(Folder);
        map.terrainThumbMat = Make(Picture);
        var highway = Load("ribbon");
        highway.SetColor("_Color", Color.Blue);
        highway.SetFloat("_Width", 5f);
        world.resources!.thumbnailAreaPathMats = [Load("ribbon"), Load("ribbon"), highway];
        var place = world.LoadMapInfo(map);
        eye.Transform.Position = new(0f, 425f, 0f);
        AssertColor(new(0.125f, 0.25f, 0f), Seen(new(place.worldMin.X / 2f, 0f)));
        AssertColor(new(0.375f, 0.25f, 0f), Seen(new(place.worldMax.X / 2f, 0f)));
        Assert.InRange(Seen(default).B, 0.2f, 1f);
    }

    [Fact]
    public void The_grid_covers_the_view()
    {
        world.resources!.terrainOutline = Load("outline");
        world.ShowCampaignGrid(true);
        world.LoadMapInfo(TwoVillages.Make(Folder));
        eye.Transform.Position = new(0f, 60f, 0f);
        GameLoop.Step(0f);
        var picture = Shot(null);
        for (var y = 0; y < Height; y += 8) Assert.Contains(Enumerable.Range(0, Width), x => picture.GetPixel(x, y).R > 0.2f);
    }

    [Fact]
    public void A_trench_is_closed_at_both_ends()
    {
        const float end = 20f;
        var map = TwoVillages.Make(Folder);
        MapLines trench = new();
        foreach (var at in (float[])[-end, 0f, end]) trench.AddPoint(new(at, at), -1);
        map.trenchLines = [trench];
        (world.resources!.trenchLineMat, world.resources.thumbnailIconMat) = (Plain(Color.Black), Plain(Color.Red));
        (world.thumbnailSpecialPathScale, eye.FieldOfView) = (1f, 6f);
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);
        world.LoadMapInfo(map);
        foreach (var at in (float[])[-end, end])
        {
            // where the map is a picture only; the sign of an end lies across
            eye.Transform.Position = new(at, 500f, at);
            Assert.Equal((Color.Red, Color.Black), (Seen(new(at - 3f, at + 3f)), Seen(new(at * 0.8f, at * 0.8f))));
        }
    }

    [Fact]
    public void Lines_between_cities_flow_to_where_they_are_pointed()
    {
        EntityAdmin admin = EntityAdminUtil.Running = new();
        admin.Init();
        admin.luaMgr.Open();
        admin.luaMgr.luaState!.RunText("luaEntityAdminInst = { ClientMsgUtil = { TrigEvtCheckCameraMode = function(mode) return mode == 3 end } }");
        (world.resources!.globalMapCityLineMats, world.resources.customCityLineMat) = ([Make(Flow)], Make(Flow));
        (world.globalMapCityLineRange, world.globalMapCurve) = ([new(0f, 1000f)], Curve.Constant(0f));
        world.globalMapData = new() { cityLines = [Line(0), Line(1), Line(2)] };
        world.LoadMapInfo(TwoVillages.Make(Folder));
        world.UpdateGlobalMapHightlightCity([new(0, 1), new(12, 11)]);
        Assert.Equal([Color.Red, Color.Green, Color.Blue], Lines());
        world.SetCityLineVisible(false);
        world.ShowCustomCityLines([new(22, 23)], 0f);
        Assert.Equal([Color.Black, Color.Black, Color.Blue], Lines());
        world.ShowCustomCityLines([], 0f);
        Assert.Equal(Color.Black, Lines()[2]);

        Color[] Lines() => [.. Enumerable.Range(0, 3).Select(i => Seen(new(0f, i * 30f - 30f)))];

        // from city 0 to 1, from 11 to 12, and from 22 to 23
        static CityLine Line(int i)
        {
            CityLine line = new() { startIdx = i * 11, endIdx = i * 11 + 1, layer = CityLineLayer.Layer11 };
            foreach (var x in (float[])[-40f, 0f, 40f]) line.AddPoint(new(x, i * 30f - 30f), -1);
            return line;
        }
    }
}
