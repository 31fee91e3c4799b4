using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Draws the height map of the visible ground, a texture that the shaders of ground and ocean read. The land is drawn first, then a hexagon
/// for each node of the coast.
/// </summary>
public sealed partial class BakeFrustumHmap : IDisposable
{
    const int InitialCapacity = 2048;

    /// <summary>Values that tell the shader whether a node belongs to the coast or to shallow water.</summary>
    const float CoastType = 0f, ShallowType = 1f;

    /// <summary>Positions of the coastal nodes for the shader, in the order of <see cref="nodes"/>.</summary>
    readonly List<Vector4> nodePositions = new(InitialCapacity);

    /// <summary>
    /// Selects the picture of each coastal node for the shader, in the order of <see cref="nodes"/>: the type (<see cref="CoastType"/> or
    /// <see cref="ShallowType"/>), the index of the picture, and how many times the picture is rotated by 60 degrees.
    /// </summary>
    readonly List<Vector4> nodeShapes = new(InitialCapacity);

    /// <summary>For each coastal node, its index in <see cref="nodes"/> and the number of chunks that show it.</summary>
    readonly Dictionary<Int2, (int Index, int Count)> refNode = new(InitialCapacity);

    /// <summary>The coastal nodes that are drawn into the height map.</summary>
    readonly List<Int2> nodes = new(InitialCapacity);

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
            if (world?.mapInst is { } map)
            {
                var first = world.renderNodeMin - map.virtualNodePivot;
                var last = world.renderNodeMax - map.virtualNodePivot;
                map.mapData.TraveNodeInRange(first, last, traveler);
            }
            return obstructedNodes;
        }
    }

    /// <summary>Creates the texture of the height map, and passes it to the shaders.</summary>
    public void Init(World2D world)
    {
        this.world = world;
        var size = world.FrustumRTSize;
        RenderTexturePool.Instance.GetResource(
            ref frustumHeightmapRT, size, size, TextureFormat.R8, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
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
    /// Adds a node of the coast to the height map. If the node is there already, only the number of chunks that show it increases.
    /// </summary>
    public void FillInCoastLineData(Int2 node) => AddNode(node, CoastType, coastlineShapes, CoastlineKey);

    /// <summary>
    /// Adds a node of shallow water to the height map. If the node is there already, only the number of chunks that show it increases.
    /// </summary>
    public void FillInShallowData(Int2 node) => AddNode(node, ShallowType, shallowShapes, ShallowKey);

    /// <summary>
    /// Decreases the number of chunks that show a node. When no chunk shows the node any more, it is removed from the height map. Unknown
    /// nodes are ignored.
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
        var freeIndex = entry.Index;
        var lastIndex = nodes.Count - 1;
        if (freeIndex != lastIndex)
        {
            var movedNode = nodes[lastIndex];
            nodes[freeIndex] = movedNode;
            nodePositions[freeIndex] = nodePositions[lastIndex];
            nodeShapes[freeIndex] = nodeShapes[lastIndex];
            refNode[movedNode] = refNode[movedNode] with { Index = freeIndex };
        }
        nodes.RemoveAt(lastIndex);
        nodePositions.RemoveAt(lastIndex);
        nodeShapes.RemoveAt(lastIndex);
    }

    public void Dispose() => RenderTexturePool.Instance.Destroy(ref frustumHeightmapRT);

    /// <summary>
    /// Adds a node with the picture that fits its neighbours. Each node counts the chunks that show it: if the node is there already, only
    /// this number increases. A node for which there is no picture is ignored.
    /// </summary>
    /// <param name="type"><see cref="CoastType"/> or <see cref="ShallowType"/>.</param>
    /// <param name="shapes">The pictures, by the key that <paramref name="getKey"/> calculates from the neighbours of a node.</param>
    void AddNode(Int2 node, float type, Dictionary<int, (int Tile, int Turns)> shapes, Func<SectorManagerRuntime, Int2, int> getKey)
    {
        if (refNode.TryGetValue(node, out var entry))
        {
            refNode[node] = entry with { Count = entry.Count + 1 };
            return;
        }
        if (world?.mapInst is not { } map) return;
        if (!shapes.TryGetValue(getKey(map.mapData, node), out var shape)) return;
        refNode[node] = (Index: nodes.Count, Count: 1);
        nodes.Add(node);
        // The shader expects the column and row of the node, and the height of the ocean as the last value.
        nodePositions.Add(new(node.X, node.Y, 0f, world.GetOceanHeight()));
        nodeShapes.Add(new(type, shape.Tile, shape.Turns, 0f));
    }

    /// <summary>Records the commands that draw the height map: first the ocean, then the land, then the nodes of the coast.</summary>
    void BakeHeight(World2D world, RenderTexture target)
    {
        var bounds = world.renderBounds;
        var oceanValue = ValueOf(world.GetOceanHeight());
        var landValue = ValueOf(world.GetLandHeight());
        commandBuffer.SetTarget(target);
        // The shaders calculate the positions in the texture, so no camera is needed.
        commandBuffer.SetView(Matrix.Identity, Matrix.Identity);
        commandBuffer.ClearTarget(new(oceanValue, oceanValue, oceanValue), depth: false);

        // Draw the land. The shader reads from a picture of the map how far away the shore is, because the land is lower there.
        propBlock.Clear();
        propBlock.SetFloat(MapShader.Height, landValue);
        propBlock.SetTexture(MapShader.MainTex, world.mapInst?.mapInfo.thumbDMap);
        var landMaterial = world.resources!.bakeLandHeightMat;
        if (landMaterial.IsAlive())
        {
            var overView = Matrix.Place(bounds.Center with { Y = 0f }, Quaternion.Identity, bounds.Size with { Y = 1f });
            commandBuffer.DrawMesh(world.terrainMesh!, overView, landMaterial, subMesh: 0, pass: 0, propBlock);
        }

        // Draw the coastal nodes in batches, because the number of instances in one draw is limited. The size of 1 has no effect with the
        // current shaders.
        propBlock.SetFloat(MapShader.Size, 1f);
        propBlock.SetFloat(MapShader.Height, oceanValue);
        var coastMaterial = world.resources.bakeGlobalHeightNormalMat;
        if (!coastMaterial.IsAlive()) return;
        for (var first = 0; first < nodes.Count; first += World2D.MAX_INSTANCING_COUNT)
        {
            var count = Math.Min(nodes.Count - first, World2D.MAX_INSTANCING_COUNT);
            propBlock.SetVectors(MapShader.Trans, CollectionsMarshal.AsSpan(nodePositions).Slice(first, count));
            propBlock.SetVectors(MapShader.Properties, CollectionsMarshal.AsSpan(nodeShapes).Slice(first, count));
            var matrices = World2D.IdentityMatrices.AsSpan(0, count);
            commandBuffer.DrawInstances(world.hexagonMesh!, matrices, coastMaterial, subMesh: 0, pass: 0, propBlock);
        }

        // Heights are stored as values from 0 at the bottom to 1 at the top of the box around the ground in view.
        float ValueOf(float height) => bounds.Size.Y > 0f ? (height - bounds.Min.Y) / bounds.Size.Y : 0f;
    }

    /// <summary>Adds a node to <see cref="obstructedNodes"/> if units cannot cross it.</summary>
    void TraveNodeInRange(Int2 coord, in MapNode node)
    {
        if (node.isReachable) return;
        var (x, y) = coord + world!.mapInst!.virtualNodePivot;
        obstructedNodes.Add(world.GetNodeIndex(x, y));
    }
}
