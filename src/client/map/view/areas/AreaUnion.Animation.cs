using Trelm.Foundation;

namespace Trelm.Map;

// Animates villages that join or leave. The change spreads over the land of the village, so that nodes far from its starting point change
// last.
public sealed partial class AreaUnion
{
    /// <summary>Width and height in pixels of the texture that says when each point of the land changes.</summary>
    const int GradientSize = 256;

    static readonly CommandBuffer gradientCB = new() { Name = "[Union-Gradient]" };
    static Mesh? gradientMesh;

    public readonly List<AnimaProxy> unionAnims = new(4);

    World2D World => collectionInst.mapInst.world;

    /// <summary>Advances all animations and removes those that have ended. This is called once per frame.</summary>
    public void Update()
    {
        for (var i = unionAnims.Count - 1; i >= 0; i--)
        {
            if (UpdateAnim(unionAnims[i])) continue;
            unionAnims[i].Dispose();
            unionAnims.RemoveAt(i);
        }
    }

    /// <summary>
    /// Adapts the territory after its map was moved in the world. The border meshes have world coordinates, so they are built again, and
    /// running animations are ended.
    /// </summary>
    public void OnMoved()
    {
        EndAnims();
        isRegenerating = true;
    }

    /// <summary>Ends all animations at once. The villages are then drawn in their final state.</summary>
    public void EndAnims()
    {
        foreach (var anim in unionAnims) anim.Dispose();
        unionAnims.Clear();
    }

    /// <summary>Advances an animation. Returns false if it has ended.</summary>
    public bool UpdateAnim(AnimaProxy anim)
    {
        if (anim.updateTime >= World.unionBorderThreshold.Duration) return false;
        if (!World.disableUnionAnim) anim.updateTime += Clock.Delta;
        return true;
    }

    /// <summary>
    /// Starts the animation of a village that joins or leaves the territory. For this, a texture is created that says when each point of
    /// the village's land changes.
    /// </summary>
    /// <param name="border">The border of the village if the change spreads from the neighbouring land of the territory, or null if it
    /// spreads from the centre of the village.</param>
    public AnimaProxy GenerateAnim(AreaInstance area, List<int>? border, bool collapsing)
    {
        var anim = new AnimaProxy { isCollapsing = collapsing };
        unionAnims.Add(anim);
        RenderTexturePool.Instance.GetResource(
            ref anim.gradientRT, GradientSize, GradientSize, TextureFormat.R8, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
        anim.gradientRT.Name = "[AreaAnimGradient-RT]";
        byte[] gradients = [];
        Int2 min = default, max = default;
        var maxGradient = 0;
        if (border is not null) maxGradient = FlowBorder(area, border, out gradients, out min, out max);

        // A village that does not touch the rest of the territory has no neighbouring land to start from, so start at its centre.
        if (maxGradient == 0) maxGradient = FlowCenter(area, out gradients, out min, out max);
        anim.nodes.AddRange(collection.GetAreaNodes(area.area.idx));
        anim.boundsMin = collectionInst.mapInst.GetNodePosition(min.X, min.Y);
        anim.boundsMax = collectionInst.mapInst.GetNodePosition(max.X, max.Y);
        GenerateGradient(anim, gradients, maxGradient, min, max);
        return anim;
    }

    /// <summary>
    /// Calculates how many nodes each node of the village is away from its centre, for an animation that spreads from there. The centre
    /// itself has the distance 1. Returns the greatest distance plus 1, which <see cref="GenerateGradient"/> draws as white. No node of the
    /// village is white, so even the farthest one changes shortly before the end of the animation.
    /// </summary>
    /// <param name="gradients">The distances in a grid of nodes. They are 0 outside of the village.</param>
    /// <param name="min">First node of the grid.</param>
    /// <param name="max">Last node of the grid.</param>
    public int FlowCenter(AreaInstance area, out byte[] gradients, out Int2 min, out Int2 max)
    {
        var nodes = collection.GetAreaNodes(area.area.idx);
        var center = area.area.center;
        min = center;
        max = center;
        foreach (var node in nodes) Include(collection.GetLocalCoord(node), ref min, ref max);

        // The animation's texture covers the ground from the centre of the first node to the centre of the last one. This area would be
        // empty for a single row or column of nodes, so extend the grid on all sides.
        if (min.X == max.X || min.Y == max.Y)
        {
            min -= Int2.One;
            max += Int2.One;
        }

        var size = max - min + Int2.One;
        gradients = new byte[size.X * size.Y];
        var maxDistance = 1;
        foreach (var node in nodes)
        {
            var coord = collection.GetLocalCoord(node);
            var distance = Math.Min(Hexagon.DistanceROffset(coord, center) + 1, byte.MaxValue);
            gradients[coord.X - min.X + (coord.Y - min.Y) * size.X] = (byte)distance;
            maxDistance = Math.Max(maxDistance, distance);
        }
        return maxDistance + 1;
    }

    /// <summary>
    /// Calculates the distance of each node of the village from the territory, for an animation that spreads from there.
    /// </summary>
    /// <param name="areaBorders">The border of the village.</param>
    /// <param name="gradients">
    /// The distances in a grid of nodes: 1 for the nodes of the territory that touch the village, 2 for the first nodes of the village, 3
    /// for the next ones, and so on. All other land has the distance 0.
    /// </param>
    /// <param name="min">First node of the grid.</param>
    /// <param name="max">Last node of the grid.</param>
    /// <returns>
    /// The distance that <see cref="GenerateGradient"/> draws as white, which is 1 more than that of the farthest node. 0 if the village
    /// does not touch the territory.
    /// </returns>
    public int FlowBorder(AreaInstance area, List<int> areaBorders, out byte[] gradients, out Int2 min, out Int2 max)
    {
        min = area.area.center;
        max = min;
        foreach (var side in areaBorders) Include(NodeBehind(side), ref min, ref max);
        var gridMin = min;
        var gridSize = max - min + Int2.One;
        var distances = new byte[gridSize.X * gridSize.Y];
        gradients = distances;

        // The distances are counted from the territory: its nodes along the border get 1, and the nodes of the village next to them get 2.
        // All other nodes have 0 at first, which means that they have no distance yet.
        List<Int2> frontier = [], nextFrontier = [];
        foreach (var side in areaBorders)
        {
            var touchesTerritory = AreaAt(GetOppositePackedData(side))?.union == this;
            if (!touchesTerritory) continue;
            distances[GridIndexOf(NodeBehind(side))] = 1;
            AreaHelper.UnpackData(side, out var node, out _);
            var coord = collection.GetLocalCoord(node);
            distances[GridIndexOf(coord)] = 2;
            // The sides of a node follow each other in the border, so the comparison with the last node avoids repetitions.
            if (frontier.Count == 0 || frontier[^1] != coord) frontier.Add(coord);
        }
        if (frontier.Count == 0) return 0;

        // Spread the distances from node to node through the village.
        var maxDistance = 1;
        while (frontier.Count > 0)
        {
            foreach (var from in frontier)
                for (var dir = 0; dir < Hexagon.DirectionCount; dir++)
                {
                    var coord = Hexagon.GetNeighbourROffset(from.X, from.Y, dir);
                    var gridIndex = GridIndexOf(coord);
                    if (gridIndex < 0 || distances[gridIndex] != 0) continue;
                    // Other land gets no distance. Nodes outside the collection belong to no land, and get one like those of the village.
                    var isInCollection = collection.GetLocalIndex(coord.X, coord.Y) >= 0;
                    var isOtherLand = isInCollection && collectionInst.GetAreaFromNode(coord.X, coord.Y) != area;
                    if (isOtherLand) continue;
                    distances[gridIndex] = (byte)Math.Min(distances[GridIndexOf(from)] + 1, byte.MaxValue);
                    maxDistance = Math.Max(maxDistance, distances[gridIndex]);
                    nextFrontier.Add(coord);
                }
            (frontier, nextFrontier) = (nextFrontier, frontier);
            nextFrontier.Clear();
        }
        return maxDistance + 1;

        int GridIndexOf(Int2 coord)
        {
            var (x, y) = coord - gridMin;
            var isInGrid = (uint)x < (uint)gridSize.X && (uint)y < (uint)gridSize.Y;
            return isInGrid ? x + y * gridSize.X : -1;
        }
    }

    /// <summary>
    /// Draws the distances of the nodes into the texture of the animation as shades of grey: near nodes are dark, distant ones are bright.
    /// </summary>
    /// <param name="gradients">The distances in a grid of nodes, from <see cref="FlowCenter"/> or <see cref="FlowBorder"/>.</param>
    /// <param name="maxGradient">Distance that is drawn as white.</param>
    /// <param name="min">First node of the grid.</param>
    /// <param name="max">Last node of the grid.</param>
    public void GenerateGradient(AnimaProxy anim, byte[] gradients, int maxGradient, Int2 min, Int2 max)
    {
        var material = World.resources?.areaBorderGradientMaterial;
        if (!material.IsAlive()) return;
        FillGradientMesh(collectionInst.mapInst.mapData, gradients, maxGradient, min, max);
        // The mesh is relative to the centre of the map, so convert the corner of the texture from the world to there.
        var corner = anim.boundsMin - collectionInst.mapInst.worldPivot;
        var size = anim.boundsMax - anim.boundsMin;
        gradientCB.Clear();
        gradientCB.SetTarget(anim.gradientRT);
        gradientCB.ClearTarget(Color.Black, depth: false);
        // The shader calculates the positions in the texture, so no camera is needed.
        gradientCB.SetView(Matrix.Identity, Matrix.Identity);
        AreaCollection.generateGradientPB.SetVector(MapShader.Bounds, new(corner, 1f / size.X, 1f / size.Y));
        gradientCB.DrawMesh(gradientMesh!, Matrix.Identity, material, subMesh: 0, pass: 0, AreaCollection.generateGradientPB);
        Graphics.Execute(gradientCB);
        AreaCollection.generateGradientPB.Clear();
    }

    /// <summary>
    /// Builds the mesh that <see cref="GenerateGradient"/> draws, with one vertex for each node of a grid. The shader draws the height of a
    /// vertex as its brightness, from 0 (black) to 1 (white).
    /// </summary>
    /// <param name="gradients">Distance of each node from the place where the animation of the village begins, counted from 1.</param>
    /// <param name="maxGradient">Distance that stands for white. It is greater by 1 than the distance of the farthest node.</param>
    static void FillGradientMesh(SectorManager map, byte[] gradients, int maxGradient, Int2 min, Int2 max)
    {
        MiscUtil.TruncateMeshCache();
        var size = max - min + Int2.One;
        for (var y = 0; y < size.Y; y++)
            for (var x = 0; x < size.X; x++)
            {
                var position = map.GetNodePosition(min.X + x, min.Y + y);
                var index = x + y * size.X;
                // The distance 1 is black (0), and maxGradient is white (1). Nodes without a distance have the value 0. This gives a
                // negative brightness, which the shader also draws as black.
                var brightness = (gradients[index] - 1f) / (maxGradient - 1f);
                MiscUtil.vertexCache.Add(new(position.X, brightness, position.Y));
                if (x == size.X - 1 || y == size.Y - 1) continue;

                // The nodes of every second row are shifted, so the shorter diagonal of a square alternates from row to row.
                var isOddRow = (min.Y + y & 1) != 0;
                var above = index + size.X;
                MiscUtil.indexCache.AddRange(isOddRow
                    ? [index, above, above + 1, index, above + 1, index + 1]
                    : (ReadOnlySpan<int>)[index, above, index + 1, above, above + 1, index + 1]);
            }
        if (gradientMesh == null) gradientMesh = new() { Name = "[Union-GradientMesh]", Dynamic = true };
        gradientMesh.Clear();
        gradientMesh.Positions.Set(MiscUtil.vertexCache);
        gradientMesh.SetTriangles(MiscUtil.indexCache);
    }

    /// <summary>Extends a rectangle of nodes so that it contains a node.</summary>
    static void Include(Int2 node, ref Int2 min, ref Int2 max)
    {
        min = Int2.Min(min, node);
        max = Int2.Max(max, node);
    }

    /// <summary>Returns the neighbouring node behind a side of a node. The neighbour may lie outside of the collection.</summary>
    Int2 NodeBehind(int side)
    {
        AreaHelper.UnpackData(side, out var node, out var dir);
        var (x, y) = collection.GetLocalCoord(node);
        return Hexagon.GetNeighbourROffset(x, y, dir);
    }

    /// <summary>
    /// Removes a border loop from the animations before the loop returns to its pool, because another territory may use it next.
    /// </summary>
    void ForgetLoop(BorderProxy loop)
    {
        foreach (var anim in unionAnims)
            if (anim.border == loop) anim.border = null;
    }
}
