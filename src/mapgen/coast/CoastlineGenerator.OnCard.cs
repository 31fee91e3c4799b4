using System.Runtime.InteropServices;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.MapGen;

/// <summary>The same on the graphics card: a node's word in each texel, and a pass of the shader for each step.</summary>
public sealed partial class CoastlineGenerator : IDisposable
{
    const int TestSize = 1024;

    RenderTexture? found, grown;
    Texture2D? processBuffer;
    Material? material;

    /// <summary>Made on first use: the processor's form needs none.</summary>
    Material generateCS => material ??= MakeMaterial();

    public void GenerateCoastlineCS(SectorManagerEditor mgr)
    {
        var config = mgr.config;
        PreProcess(mgr);
        var words = new short[config.nodesPerSector];
        ForEachSector(mgr, sector =>
        {
            for (var i = 0; i < words.Length; i++) words[i] = sector.GetNode(i).basicDataPacked;
            GenerateCoastlineCS(words, new(sector.coord.X * config.nodesPerSectorX, sector.coord.Y * config.nodesPerSectorY));
            for (var i = 0; i < words.Length; i++)
            {
                var node = sector.GetNode(i);
                node.basicDataPacked = words[i];
                sector.SetNode(i, node, markDirty: true);
            }
        });
        PostProcess();
    }

    /// <summary>Marks the coast among the nodes of one sector, whose first one lies at some place of the map, and lets it grow by a step.</summary>
    public void GenerateCoastlineCS(Span<short> words, Int2 offset) => Run(words, offset, "FindCoastline", "MarkShallow");

    /// <summary>Lets a marked coast grow by one more step.</summary>
    public void MarkCoastlineCS(Span<short> words, Int2 offset) => Run(words, offset, "MarkCoastline");

    /// <summary>Makes room on the card for the sectors of a map.</summary>
    public void PreProcess(SectorManagerEditor mgr)
    {
        if (!Graphics.IsAvailable) throw new InvalidOperationException("The coast can't be worked out on the graphics card without one.");
        PostProcess();
        mapDataEditor = mgr;
        SetCSGlobal();
        int width = mgr.config.nodesPerSectorX, height = mgr.config.nodesPerSectorY;
        (found, grown) = (MakeTarget(width, height), MakeTarget(width, height));
        processBuffer = new(width, height, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };
    }

    public void PostProcess()
    {
        foreach (var texture in (Texture?[])[found, grown, processBuffer])
            if (texture.IsAlive()) EngineObject.DestroyNow(texture);
        (found, grown, processBuffer) = (null, null, null);
    }

    public void SetCSGlobal() => generateCS.SetFloat("_RandomSeed", RandomSource.Range(65536, int.MaxValue));

    /// <summary>A picture of the shader's chances, for the eye: it shows no pattern.</summary>
    public void GenerateTest()
    {
        SetCSGlobal();
        RenderTexture target = new(TestSize, TestSize);
        Graphics.Blit(Texture2D.White, target, generateCS, Kernel("Test"));
        FileUtil.SaveImage(Path.Combine(App.PersistentDataPath, "test"), target);
        EngineObject.DestroyNow(target);
    }

    public void Dispose()
    {
        PostProcess();
        if (material is not null) EngineObject.DestroyNow(material);
    }

    void Run(Span<short> words, Int2 offset, params ReadOnlySpan<string> kernels)
    {
        var buffer = processBuffer ?? throw new InvalidOperationException("PreProcess has to come first.");
        var texels = MemoryMarshal.Cast<byte, Vector4>(buffer.Pixels);
        for (var i = 0; i < words.Length; i++) texels[i] = new(words[i]);
        buffer.Apply();
        generateCS.SetVector("_BoundInfo", new(offset.X, offset.Y, buffer.Width, buffer.Height));
        Texture from = buffer;
        foreach (var kernel in kernels)
        {
            var to = from == found ? grown : found;
            Graphics.Blit(from, to, generateCS, Kernel(kernel));
            from = to!;
        }
        TextureExtension.CopyToTexture((RenderTexture)from, buffer);
        texels = MemoryMarshal.Cast<byte, Vector4>(buffer.Pixels);
        for (var i = 0; i < words.Length; i++) words[i] = (short)texels[i].X;
    }

    int Kernel(string name) => generateCS.Shader!.FindPass(name);

    static Material MakeMaterial()
    {
        var steps = new Vector4[12];
        for (var i = 0; i < steps.Length; i++)
        {
            var (x, y) = Hexagon.GetNeighbourROffset(0, i / 6, i % 6);
            steps[i] = new(x, y - i / 6, 0f, 0f);
        }
        var made = new Material(Shaders.Load("coast.shader"));
        made.SetVectors("_DirectionOffset", steps);
        return made;
    }

    static RenderTexture MakeTarget(int width, int height) => new(width, height, 0, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };
}
