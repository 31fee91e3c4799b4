using System.Text;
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
    const string Ground = """
        { "name": "Test/Ground", "include": ["./map.glsl"], "cull": "off" }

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
        (look.areaBorderAnimUnionMaterial, look.areaBorderGradientMaterial) = (Load("borderunion"), Load("bordergradient"));
        (world.unionBorderThreshold, world.unionAreaMultiplier) = (Curve.Straight((0f, 0f), (1f, 1f)), Curve.Constant(1f));
        var land = world.LoadMapInfo(map).collectionInst!;
        GameLoop.Step(0f);
        world.InitBorderRender(0, 1);
        return land;
    }

    /// <summary>A map that is all covered; gives the material of its cloud.</summary>
    Material ShowFog(Material? light)
    {
        world.LoadMapInfo(TwoVillages.Make(Folder));
        MapMgr.Instance.CreateMapArea();
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        Material cloud = new(Shader.Find("Unlit/Transparent Colored"));
        light?.RenderQueue = cloud.RenderQueue + 1;
        new GameObject("fog").Add<FogOfWarManager>(fog => (fog.fowMat, fog.fowCopyMat, fog.fowCombineMat, fog.fowHightlightMat) = (Load("fogshape"), Load("fogcopy"), cloud, light));
        return cloud;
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
        (land.areaInsts[1].isBlinking, land.areaInsts[1].unionId) = (true, 1);
        Assert.Equal(".rg.grg.gr.", Row());

        land.areaInsts[1].isBlinking = false;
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
        string Row()
        {
            GameLoop.Step(0f);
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
        // near the old border, and far from it
        var (picture, view) = (Shot(world.borderRT), 2f * world.viewWorldMax.X);
        Assert.Equal([1f, 0f], new[] { 12f, 65f }.Select(x => picture.GetPixel((int)((x / view + 0.5f) * picture.Width), picture.Height / 2).R));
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
        world.borderColorScaleCurve = Curve.Constant(40f);
        var land = world.LoadMapInfo(map).collectionInst!;
        land.SetUnionColor(1, Color.Red, Color.Red);
        land.ExpandUnion(1, 0, isBase: true, animating: false);
        eye.Transform.Position = new(-40f, 100f, 0f);
        GameLoop.Step(0f);
        var picture = Shot(null);
        // red on white, without a dark rim
        var row = Enumerable.Range(0, Width).Select(x => picture.GetPixel(x, Height / 2)).ToArray();
        Assert.All(row, static color => Assert.Equal(1f, color.R, 0.02f));
        Assert.InRange(row.Count(static color => color.G < 0.95f), 2, 8);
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
        var cloud = ShowFog(light: null);
        Assert.Equal(0f, InTheMiddle());
        for (var node = 0; node < 16 * 16; node++) FogOfWarUtil.SetAreaFogData(8 + node % 16, 8 + node / 16, 1);
        InTheMiddle();
        Assert.InRange(InTheMiddle(), 0.01f, 0.5f);
        for (var frame = 0; frame < 10; frame++) InTheMiddle();
        Assert.Equal(1f, InTheMiddle(), 0.05f);

        float InTheMiddle()
        {
            GameLoop.Step(0.2f);
            var mask = Shot((RenderTexture)cloud.MainTexture!);
            return mask.GetPixel(mask.Width / 2, mask.Height / 2).R;
        }
    }

    [Fact]
    public void Scripts_light_up_parts_of_the_fog()
    {
        ShowFog(light: Plain(Color.White));
        FogOfWarUtil.HighlightFogArea(new(-60f, -20f, -10f, 10f), 0);
        FogOfWarUtil.HighlightFogArea(new(20f, 60f, -10f, 10f), 1);
        Assert.Equal([1f, 0f, 1f, 0f], new Vector2[] { new(-40f, 0f), default, new(40f, 0f), new(40f, 20f) }.Select(place => Seen(place).R));
    }

    [Fact]
    public void The_coast_has_its_height_on_its_own_map_only()
    {
        MapInfo plain = TwoVillages.Make($"{Folder}/plain"), coast = TwoVillages.Make(Folder, static nodes =>
        {
            nodes.SetNode(20, 16, new() { isCoastline = true }, markDirty: true);
            nodes.SetNode(21, 16, new() { isOcean = true }, markDirty: true);
        });
        plain.terrainMat = coast.terrainMat = Make(Ground);
        world.resources!.bakeGlobalHeightNormalMat = Make(Coast);
        var node = world.LoadMapInfo(coast).GetNodePosition(20, 16);
        Assert.Equal((1f, 0f), (Seen(node).R, Seen(node - new Vector2(20f, 0f)).R));
        Assert.Equal([world.GetNodeIndex(21, 16)], world.Bakemap.ObstructedNodes);
        ResourcesMgr.Instance.AddAsset("plain", plain);
        world.LoadMap(1, "plain", 0, 0, -1);
        world.SetCurrentMap(1);
        Assert.Equal(0f, Seen(node).R);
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
        foreach (var x in (float[])[-end, 0f, end]) trench.AddPoint(new(x, 0f), -1);
        map.trenchLines = [trench];
        (world.resources!.trenchLineMat, world.resources.thumbnailIconMat) = (Plain(Color.Black), Plain(Color.Red));
        (world.thumbnailSpecialPathScale, eye.FieldOfView) = (1f, 6f);
        World2D.SetTrenchEndTime((int)(TimeStampUtil.GetServerTime() / 1000) + 100);
        world.LoadMapInfo(map);
        foreach (var x in (float[])[-end, end])
        {
            // where the map is a picture only
            eye.Transform.Position = new(x, 500f, 0f);
            Assert.Equal((Color.Red, Color.Black), (Seen(new(x, 4f)), Seen(new(x * 0.8f, 0f))));
        }
    }
}
