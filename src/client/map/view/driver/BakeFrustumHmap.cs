using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Draws the height map of the visible ground, a texture that the shaders of ground and ocean read. The land is drawn first, then a hexagon
/// for each node of the coast.
/// </summary>
public sealed partial class BakeFrustumHmap : IDisposable
{
    const int Usual = 2048;

    /// <summary>
    /// Shader values of the coastal nodes, in the order of <see cref="nodes"/>: their positions, and the pictures that show their shape.
    /// </summary>
    readonly List<Vector4> places = new(Usual), shapes = new(Usual);

    /// <summary>For each coastal node, its index in <see cref="nodes"/> and the number of chunks that show it.</summary>
    readonly Dictionary<Int2, (int Index, int Count)> refNode = new(Usual);
    readonly List<Int2> nodes = new(Usual);

    readonly List<uint> obstructedNodes = new(128);
    readonly CommandBuffer commandBuffer = new() { Name = "CB: FrustumHeight" };
    readonly PropertyBlock propBlock = new();
    readonly NodeVisitor<MapNode> traveler;
    World2D? world;
    RenderTexture? frustumHeightmapRT;

    public BakeFrustumHmap() => traveler = TraveNodeInRange;

    /// <summary>Indices of the nodes in view that units cannot cross. Every call fills and returns the same list.</summary>
    public List<uint> ObstructedNodes
    {
        get
        {
            obstructedNodes.Clear();
            if (world?.mapInst is { } map) map.mapData.TraveNodeInRange(world.renderNodeMin - map.virtualNodePivot, world.renderNodeMax - map.virtualNodePivot, traveler);
            return obstructedNodes;
        }
    }

    public void Init(World2D world)
    {
        this.world = world;
        RenderTexturePool.Instance.GetResource(ref frustumHeightmapRT, world.FrustumRTSize, world.FrustumRTSize, TextureFormat.R8, 0, false);
        frustumHeightmapRT.Name = "[BakeHeight-RT]";
        ShaderGlobals.SetTexture(MapShader.HeightTex, frustumHeightmapRT);
    }

    /// <summary>Redraws the height map.</summary>
    public void Excute()
    {
        if (world is null || frustumHeightmapRT is null) return;
        commandBuffer.Clear();
        BakeHeight(world, frustumHeightmapRT);
        Graphics.Execute(commandBuffer);
    }

    /// <summary>
    /// Adds a node of the coast to the height map. If the node is there already, only counts one more chunk that shows it.
    /// </summary>
    public void FillInCoastLineData(Int2 node) => Register(node, 0f, coastlineShapes, CoastlineKey);

    /// <summary>
    /// Adds a node of shallow water to the height map. If the node is there already, only counts one more chunk that shows it.
    /// </summary>
    public void FillInShallowData(Int2 node) => Register(node, 1f, shallowShapes, ShallowKey);

    /// <summary>
    /// Counts one chunk less that shows a node, and removes the node from the height map after the last one. Ignores unknown nodes.
    /// </summary>
    public void RemoveHmapNode(Int2 node)
    {
        if (!refNode.TryGetValue(node, out var entry)) return;
        if (entry.Count > 1)
        {
            refNode[node] = entry with { Count = entry.Count - 1 };
            return;
        }
        refNode.Remove(node);
        // Move the last node to the index that becomes free, so that the lists stay without gaps.
        var (index, last) = (entry.Index, nodes.Count - 1);
        if (index != last)
        {
            (nodes[index], places[index], shapes[index]) = (nodes[last], places[last], shapes[last]);
            refNode[nodes[index]] = refNode[nodes[index]] with { Index = index };
        }
        nodes.RemoveAt(last);
        places.RemoveAt(last);
        shapes.RemoveAt(last);
    }

    public void Dispose() => RenderTexturePool.Instance.Destroy(ref frustumHeightmapRT);

    void Register(Int2 node, float type, Dictionary<int, (int Tile, int Turns)> known, Func<SectorManagerRuntime, Int2, int> keyOf)
    {
        if (refNode.TryGetValue(node, out var entry)) refNode[node] = entry with { Count = entry.Count + 1 };
        else if (world?.mapInst is { } map && known.TryGetValue(keyOf(map.mapData, node), out var shape))
        {
            refNode[node] = (nodes.Count, 1);
            nodes.Add(node);
            places.Add(new(node.X, node.Y, 0f, world.GetOceanHeight()));
            shapes.Add(new(type, shape.Tile, shape.Turns, 0f));
        }
    }

    void BakeHeight(World2D world, RenderTexture target)
    {
        var bounds = world.renderBounds;
        float ocean = Share(world.GetOceanHeight()), land = Share(world.GetLandHeight());
        commandBuffer.SetTarget(target);
        commandBuffer.SetView(Matrix.Identity, Matrix.Identity);
        commandBuffer.ClearTarget(new(ocean, ocean, ocean), depth: false);
        propBlock.Clear();
        propBlock.SetFloat(MapShader.Height, land);
        propBlock.SetTexture(MapShader.MainTex, world.mapInst?.mapInfo.thumbDMap);
        if (world.resources!.bakeLandHeightMat is { } ground && ground.IsAlive())
            commandBuffer.DrawMesh(world.terrainMesh!, Matrix.Place(bounds.Center with { Y = 0f }, Quaternion.Identity, bounds.Size with { Y = 1f }), ground, 0, 0, propBlock);
        propBlock.SetFloat(MapShader.Size, 1f);
        propBlock.SetFloat(MapShader.Height, ocean);
        if (world.resources.bakeGlobalHeightNormalMat is not { } coast || !coast.IsAlive()) return;
        for (var first = 0; first < nodes.Count; first += World2D.MAX_INSTANCING_COUNT)
        {
            var count = Math.Min(nodes.Count - first, World2D.MAX_INSTANCING_COUNT);
            propBlock.SetVectors(MapShader.Trans, CollectionsMarshal.AsSpan(places).Slice(first, count));
            propBlock.SetVectors(MapShader.Properties, CollectionsMarshal.AsSpan(shapes).Slice(first, count));
            commandBuffer.DrawInstances(world.hexagonMesh!, World2D.IdentityMatrices.AsSpan(0, count), coast, 0, 0, propBlock);
        }

        float Share(float height) => bounds.Size.Y > 0f ? (height - bounds.Min.Y) / bounds.Size.Y : 0f;
    }

    void TraveNodeInRange(Int2 coord, in MapNode node)
    {
        if (node.isReachable) return;
        var (x, y) = coord + world!.mapInst!.virtualNodePivot;
        obstructedNodes.Add(world.GetNodeIndex(x, y));
    }
}
