using System.Runtime.InteropServices;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.MapGen;

/// <summary>
/// Generates the coast on the graphics card. A texture stores the packed data of the map nodes, one node per texel, and each step is a pass
/// of coast.shader.
/// </summary>
public sealed partial class CoastlineGenerator : IDisposable
{
    /// <summary>Width and height of the picture that <see cref="GenerateTest"/> saves.</summary>
    const int TestSize = 1024;

    /// <summary>The lowest random seed that is chosen for the shader. Lower numbers would work as well.</summary>
    const int MinSeed = 65536;

    /// <summary>The steps draw to these two textures in turn, because a shader cannot read the texture that it draws to.</summary>
    RenderTexture? firstTarget, secondTarget;

    /// <summary>Holds the node data of a sector, to copy it to the graphics card and back.</summary>
    Texture2D? processBuffer;
    Material? material;

    /// <summary>
    /// The material with the coast shader. It is created on first use, because generating the coast on the processor does not need it.
    /// </summary>
    Material generateCS => material ??= MakeMaterial();

    /// <summary>
    /// Marks the coast of the whole map, and lets it grow into the sea once: one in four sea nodes next to the coast becomes coast as well.
    /// </summary>
    public void GenerateCoastlineCS(SectorManagerEditor mgr)
    {
        var config = mgr.config;
        PreProcess(mgr);
        var packedNodes = new short[config.nodesPerSector];
        ForEachSector(mgr, sector =>
        {
            for (var i = 0; i < packedNodes.Length; i++) packedNodes[i] = sector.GetNode(i).basicDataPacked;
            GenerateCoastlineCS(packedNodes, new(sector.coord.X * config.nodesPerSectorX, sector.coord.Y * config.nodesPerSectorY));
            for (var i = 0; i < packedNodes.Length; i++)
            {
                var node = sector.GetNode(i);
                node.basicDataPacked = packedNodes[i];
                sector.SetNode(i, node, markDirty: true);
            }
        });
        PostProcess();
    }

    /// <summary>
    /// Marks the coast in one sector, and lets it grow into the sea once: one in four sea nodes next to the coast becomes coast as well.
    /// </summary>
    /// <param name="packedNodes">The packed data of the sector's nodes, row by row.</param>
    /// <param name="offset">Map coordinates of the first node.</param>
    public void GenerateCoastlineCS(Span<short> packedNodes, Int2 offset) => Run(packedNodes, offset, "FindCoastline", "MarkShallow");

    /// <summary>Lets a coast that is already marked grow into the sea once more.</summary>
    public void MarkCoastlineCS(Span<short> packedNodes, Int2 offset) => Run(packedNodes, offset, "MarkCoastline");

    /// <summary>Creates the textures for the sectors of a map. <see cref="PostProcess"/> destroys them again.</summary>
    public void PreProcess(SectorManagerEditor mgr)
    {
        if (!Graphics.IsAvailable)
            throw new InvalidOperationException("There is no graphics card. Use GenerateCoastline, which works on the processor.");
        PostProcess();
        mapDataEditor = mgr;
        SetCSGlobal();
        int width = mgr.config.nodesPerSectorX, height = mgr.config.nodesPerSectorY;
        firstTarget = MakeTarget(width, height);
        secondTarget = MakeTarget(width, height);
        processBuffer = new(width, height, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };
    }

    /// <summary>Destroys the textures that <see cref="PreProcess"/> has created.</summary>
    public void PostProcess()
    {
        foreach (var texture in (Texture?[])[firstTarget, secondTarget, processBuffer])
            if (texture.IsAlive()) EngineObject.DestroyNow(texture);
        firstTarget = null;
        secondTarget = null;
        processBuffer = null;
    }

    /// <summary>Gives the shader a new seed for its random numbers.</summary>
    public void SetCSGlobal() => generateCS.SetFloat("_RandomSeed", RandomSource.Range(MinSeed, int.MaxValue));

    /// <summary>Saves a picture of the shader's random numbers, so that a developer can check that they form no visible pattern.</summary>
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

    /// <summary>Copies the data of a sector to the graphics card, runs passes of the shader on it, and copies the result back.</summary>
    /// <param name="packedNodes">The packed data of the sector's nodes, row by row. It is replaced by the result.</param>
    /// <param name="offset">Map coordinates of the first node.</param>
    /// <param name="kernels">Names of the passes.</param>
    void Run(Span<short> packedNodes, Int2 offset, params ReadOnlySpan<string> kernels)
    {
        var buffer = processBuffer ?? throw new InvalidOperationException("There are no textures for the coast. Call PreProcess first.");
        // Store the packed data of each node as a number in a texel of its own. Afterwards the results are read from there.
        var texels = MemoryMarshal.Cast<byte, Vector4>(buffer.Pixels);
        for (var i = 0; i < packedNodes.Length; i++) texels[i] = new(packedNodes[i]);
        buffer.Apply();
        generateCS.SetVector("_BoundInfo", new(offset.X, offset.Y, buffer.Width, buffer.Height));
        Texture source = buffer;
        foreach (var kernel in kernels)
        {
            // A shader cannot read the texture that it draws to, so the passes draw to two textures in turn.
            var target = source == firstTarget ? secondTarget : firstTarget;
            Graphics.Blit(source, target, generateCS, Kernel(kernel));
            source = target!;
        }
        TextureExtension.CopyToTexture((RenderTexture)source, buffer);
        texels = MemoryMarshal.Cast<byte, Vector4>(buffer.Pixels);
        for (var i = 0; i < packedNodes.Length; i++) packedNodes[i] = (short)texels[i].X;
    }

    /// <summary>Returns the index of a pass of the shader.</summary>
    int Kernel(string name) => generateCS.Shader!.FindPass(name);

    /// <summary>Creates the material, and passes the offsets from a node to its six neighbours to the shader.</summary>
    static Material MakeMaterial()
    {
        // Every second row of hexagons is shifted by half a hexagon. So the offsets to the six neighbours differ between even and odd rows:
        // the first six elements are for even rows, and the other six for odd rows.
        var offsets = new Vector4[12];
        for (var i = 0; i < offsets.Length; i++)
        {
            int row = i / 6, direction = i % 6;
            var (x, y) = Hexagon.GetNeighbourROffset(0, row, direction);
            offsets[i] = new(x, y - row, 0f, 0f);
        }
        var coastMaterial = new Material(Shaders.Load("coast.shader"));
        coastMaterial.SetVectors("_DirectionOffset", offsets);
        return coastMaterial;
    }

    static RenderTexture MakeTarget(int width, int height) =>
        new(width, height, 0, TextureFormat.RgbaFloat) { Filter = TextureFilter.Point };
}
