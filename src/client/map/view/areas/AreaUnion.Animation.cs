using Trelm.Foundation;

namespace Trelm.Map;

// How the land of a village changes hands: point by point, as far as it lies from where the change begins.
public sealed partial class AreaUnion
{
    const int GradientSize = 256;

    static readonly CommandBuffer gradientCB = new() { Name = "[Union-Gradient]" };
    static Mesh? gradientMesh;

    public readonly List<AnimaProxy> unionAnims = new(4);

    World2D World => collectionInst.mapInst.world;

    /// <summary>Once a frame: lets the animations go on.</summary>
    public void Update()
    {
        for (var i = unionAnims.Count - 1; i >= 0; i--)
        {
            if (UpdateAnim(unionAnims[i])) continue;
            unionAnims[i].Dispose();
            unionAnims.RemoveAt(i);
        }
    }

    /// <summary>The map lies elsewhere now: its borders, which lie in the world, are made anew, and what was changing has changed.</summary>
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

    /// <summary>False once it has ended.</summary>
    public bool UpdateAnim(AnimaProxy anim)
    {
        if (anim.updateTime >= World.unionBorderThreshold.Duration) return false;
        if (!World.disableUnionAnim) anim.updateTime += Clock.Delta;
        return true;
    }

    /// <param name="border">The village's own, where the land grows from its neighbours; null from its middle.</param>
    public AnimaProxy GenerateAnim(AreaInstance area, List<int>? border, bool collapsing)
    {
        var anim = new AnimaProxy { isCollapsing = collapsing };
        unionAnims.Add(anim);
        RenderTexturePool.Instance.GetResource(ref anim.gradientRT, GradientSize, GradientSize, TextureFormat.R8, 0, false);
        anim.gradientRT.Name = "[AreaAnimGradient-RT]";
        byte[] gradients = [];
        var (min, max, most) = (default(Int2), default(Int2), 0);
        // land that touches nothing has no edge to grow from
        if (border is not null) most = FlowBorder(area, border, out gradients, out min, out max);
        if (most == 0) most = FlowCenter(area, out gradients, out min, out max);
        anim.nodes.AddRange(collection.GetAreaNodes(area.area.idx));
        anim.boundsMin = collectionInst.mapInst.GetNodePosition(min.X, min.Y);
        anim.boundsMax = collectionInst.mapInst.GetNodePosition(max.X, max.Y);
        GenerateGradient(anim, gradients, most, min, max);
        return anim;
    }

    /// <summary>Counts steps from the village's middle, from 1; gives one more than the greatest.</summary>
    public int FlowCenter(AreaInstance area, out byte[] gradients, out Int2 min, out Int2 max)
    {
        var nodes = collection.GetAreaNodes(area.area.idx);
        var center = area.area.center;
        (min, max) = (center, center);
        foreach (var node in nodes) Widen(collection.GetLocalCoord(node), ref min, ref max);
        // a single row or column has no area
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

    /// <summary>Counts steps from the land that the village joins, from 1; gives one more than the greatest, 0 where it joins none.</summary>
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

    /// <summary>Draws the steps as grey, black outside the village.</summary>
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
                // the short diagonal changes sides from row to row
                int low = x + y * size.X, high = low + size.X;
                MiscUtil.indexCache.AddRange((min.Y + y & 1) != 0 ? [low, high, high + 1, low, high + 1, low + 1] : (ReadOnlySpan<int>)[low, high, low + 1, high, high + 1, low + 1]);
            }
        if (gradientMesh == null) gradientMesh = new() { Name = "[Union-GradientMesh]", Dynamic = true };
        gradientMesh.Clear();
        gradientMesh.Positions.Set(MiscUtil.vertexCache);
        gradientMesh.SetTriangles(MiscUtil.indexCache);
    }

    static void Widen(Int2 at, ref Int2 min, ref Int2 max) => (min, max) = (Int2.Min(min, at), Int2.Max(max, at));

    /// <summary>The node behind a side; it may lie outside the collection.</summary>
    Int2 Behind(int side)
    {
        AreaHelper.UnpackData(side, out var node, out var dir);
        var (x, y) = collection.GetLocalCoord(node);
        return Hexagon.GetNeighbourROffset(x, y, dir);
    }

    /// <summary>A loop that goes back to the pool will be another's.</summary>
    void ForgetLoop(BorderProxy loop)
    {
        foreach (var anim in unionAnims)
            if (anim.border == loop) anim.border = null;
    }
}
