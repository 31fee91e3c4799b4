using Trelm.Foundation;

namespace Trelm.Map;

// Animates villages that join or leave. The change spreads over the land of the village, so that nodes far from its starting point change
// last.
public sealed partial class AreaUnion
{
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

    /// <param name="border">The border of the village if the change spreads from the neighbouring land of the territory, or null if it
    /// spreads from the centre of the village.</param>
    public AnimaProxy GenerateAnim(AreaInstance area, List<int>? border, bool collapsing)
    {
        var anim = new AnimaProxy { isCollapsing = collapsing };
        unionAnims.Add(anim);
        RenderTexturePool.Instance.GetResource(ref anim.gradientRT, GradientSize, GradientSize, TextureFormat.R8, 0, false);
        anim.gradientRT.Name = "[AreaAnimGradient-RT]";
        byte[] gradients = [];
        var (min, max, most) = (default(Int2), default(Int2), 0);
        // A village that does not touch the rest of the territory has no such neighbouring land, so start at its centre.
        if (border is not null) most = FlowBorder(area, border, out gradients, out min, out max);
        if (most == 0) most = FlowCenter(area, out gradients, out min, out max);
        anim.nodes.AddRange(collection.GetAreaNodes(area.area.idx));
        anim.boundsMin = collectionInst.mapInst.GetNodePosition(min.X, min.Y);
        anim.boundsMax = collectionInst.mapInst.GetNodePosition(max.X, max.Y);
        GenerateGradient(anim, gradients, most, min, max);
        return anim;
    }

    /// <summary>
    /// Calculates for each node how far it is from the centre of the village, starting with 1. Returns the greatest distance plus 1.
    /// </summary>
    public int FlowCenter(AreaInstance area, out byte[] gradients, out Int2 min, out Int2 max)
    {
        var nodes = collection.GetAreaNodes(area.area.idx);
        var center = area.area.center;
        (min, max) = (center, center);
        foreach (var node in nodes) Widen(collection.GetLocalCoord(node), ref min, ref max);
        // A single row or column of nodes covers no area. Extend it, because the texture needs one.
        if (min.X == max.X || min.Y == max.Y) (min, max) = (min - Int2.One, max + Int2.One);
        var size = max - min + Int2.One;
        gradients = new byte[size.X * size.Y];
        var most = 1;
        foreach (var node in nodes)
        {
            var at = collection.GetLocalCoord(node);
            var steps = Math.Min(Hexagon.DistanceROffset(at, center) + 1, byte.MaxValue);
            gradients[at.X - min.X + (at.Y - min.Y) * size.X] = (byte)steps;
            most = Math.Max(most, steps);
        }
        return most + 1;
    }

    /// <summary>
    /// Calculates for each node how far it is from the land that the village joins, where the distance is 1. Returns the greatest distance
    /// plus 1, or 0 if the village does not touch any land of the territory.
    /// </summary>
    public int FlowBorder(AreaInstance area, List<int> areaBorders, out byte[] gradients, out Int2 min, out Int2 max)
    {
        (min, max) = (area.area.center, area.area.center);
        foreach (var side in areaBorders) Widen(Behind(side), ref min, ref max);
        var (corner, size) = (min, max - min + Int2.One);
        var cells = gradients = new byte[size.X * size.Y];
        List<Int2> frontier = [], next = [];
        foreach (var side in areaBorders)
        {
            if (AreaAt(GetOppositePackedData(side))?.union != this) continue;
            AreaHelper.UnpackData(side, out var node, out _);
            cells[Cell(Behind(side))] = 1;
            var at = collection.GetLocalCoord(node);
            cells[Cell(at)] = 2;
            if (frontier.Count == 0 || frontier[^1] != at) frontier.Add(at);
        }
        if (frontier.Count == 0) return 0;
        var most = 1;
        while (frontier.Count > 0)
        {
            foreach (var from in frontier)
                for (var dir = 0; dir < (int)Direction.Types; dir++)
                {
                    var at = Hexagon.GetNeighbourROffset(from.X, from.Y, dir);
                    if (Cell(at) is not (>= 0 and var cell) || cells[cell] != 0 || collection.GetLocalIndex(at.X, at.Y) >= 0 && collectionInst.GetAreaFromNode(at.X, at.Y) != area) continue;
                    cells[cell] = (byte)Math.Min(cells[Cell(from)] + 1, byte.MaxValue);
                    most = Math.Max(most, cells[cell]);
                    next.Add(at);
                }
            (frontier, next) = (next, frontier);
            next.Clear();
        }
        return most + 1;

        int Cell(Int2 at) => (uint)(at.X - corner.X) < (uint)size.X && (uint)(at.Y - corner.Y) < (uint)size.Y ? at.X - corner.X + (at.Y - corner.Y) * size.X : -1;
    }

    /// <summary>
    /// Draws the distances of the nodes to the texture of the animation as shades of grey. Near nodes are dark, distant ones are bright.
    /// </summary>
    public void GenerateGradient(AnimaProxy anim, byte[] gradients, int maxGradient, Int2 min, Int2 max)
    {
        if (World.resources?.areaBorderGradientMaterial is not { } material || !material.IsAlive()) return;
        FillGradientMesh(collectionInst.mapInst.mapData, gradients, maxGradient, min, max);
        var (corner, size) = (anim.boundsMin - collectionInst.mapInst.worldPivot, anim.boundsMax - anim.boundsMin);
        gradientCB.Clear();
        gradientCB.SetTarget(anim.gradientRT);
        gradientCB.ClearTarget(Color.Black, depth: false);
        gradientCB.SetView(Matrix.Identity, Matrix.Identity);
        AreaCollection.generateGradientPB.SetVector(MapShader.Bounds, new(corner, 1f / size.X, 1f / size.Y));
        gradientCB.DrawMesh(gradientMesh!, Matrix.Identity, material, 0, 0, AreaCollection.generateGradientPB);
        Graphics.Execute(gradientCB);
        AreaCollection.generateGradientPB.Clear();
    }

    static void FillGradientMesh(SectorManager map, byte[] gradients, int maxGradient, Int2 min, Int2 max)
    {
        MiscUtil.TruncateMeshCache();
        var size = max - min + Int2.One;
        for (var y = 0; y < size.Y; y++)
            for (var x = 0; x < size.X; x++)
            {
                var place = map.GetNodePosition(min.X + x, min.Y + y);
                MiscUtil.vertexCache.Add(new(place.X, (gradients[x + y * size.X] - 1f) / (maxGradient - 1f), place.Y));
                if (x == size.X - 1 || y == size.Y - 1) continue;
                // The nodes of every second row are shifted, so the shorter diagonal of a square alternates from row to row.
                int low = x + y * size.X, high = low + size.X;
                MiscUtil.indexCache.AddRange((min.Y + y & 1) != 0 ? [low, high, high + 1, low, high + 1, low + 1] : (ReadOnlySpan<int>)[low, high, low + 1, high, high + 1, low + 1]);
            }
        if (gradientMesh == null) gradientMesh = new() { Name = "[Union-GradientMesh]", Dynamic = true };
        gradientMesh.Clear();
        gradientMesh.Positions.Set(MiscUtil.vertexCache);
        gradientMesh.SetTriangles(MiscUtil.indexCache);
    }

    static void Widen(Int2 at, ref Int2 min, ref Int2 max) => (min, max) = (Int2.Min(min, at), Int2.Max(max, at));

    /// <summary>Returns the node on the other side of a border. The node may lie outside of the collection.</summary>
    Int2 Behind(int side)
    {
        AreaHelper.UnpackData(side, out var node, out var dir);
        var (x, y) = collection.GetLocalCoord(node);
        return Hexagon.GetNeighbourROffset(x, y, dir);
    }

    /// <summary>Removes a loop from the animations before it returns to the pool, because another territory may use it next.</summary>
    void ForgetLoop(BorderProxy loop)
    {
        foreach (var anim in unionAnims)
            if (anim.border == loop) anim.border = null;
    }
}
