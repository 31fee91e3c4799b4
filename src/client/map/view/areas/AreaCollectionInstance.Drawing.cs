using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaCollectionInstance
{
    /// <summary>Height of borders above the ground.</summary>
    const float BorderHeight = 0.1f;

    /// <summary>
    /// Distance between two points where a smoothed border is curved, as a fraction of the outer radius of a node. Straight parts need
    /// fewer points.
    /// </summary>
    const float BorderStep = 0.1f;

    /// <summary>How closely a smoothed border follows the straight lines between its points. A lower value makes it rounder.</summary>
    const float BorderTightness = 0.5f;

    /// <summary>How many times the points of a border are smoothed before the curve is drawn through them.</summary>
    const int SmoothPasses = 2;

    /// <summary>Ids of territories that were not found. Each of them is logged only once.</summary>
    readonly HashSet<int> missingUnions = [];

    /// <summary>
    /// Records the commands that draw the borders of all territories in a rectangle of the ground. Returns false if there was nothing to
    /// draw.
    /// </summary>
    public bool DrawAreaUnion(float minX, float minY, float maxX, float maxY,
        Material borderMat, Material borderAnimMat, Material borderUnionAnimMat, CommandBuffer cb)
    {
        var hasDrawn = false;
        for (var i = 0; i < areaUnions.Count; i++)
        {
            var union = areaUnions.GetAt(i).Value;
            hasDrawn |= union.DrawBorder(minX, minY, maxX, maxY, borderMat, borderAnimMat, borderUnionAnimMat, cb);
        }
        return hasDrawn;
    }

    /// <summary>
    /// Records the commands that draw the outline of a single village while it blinks. When the village does not blink, the mesh of its
    /// outline is destroyed. Returns false if there was nothing to draw.
    /// </summary>
    public bool DrawAreaBorder(int areaIdx, Material mat, CommandBuffer cb)
    {
        if (GetAreaFromIdx(areaIdx) is not { } village) return false;
        // The territory is drawn only while one of its villages is in view, which is the case here.
        village.union?.isVisible = true;
        var area = village.area;
        if (!village.isBlinking)
        {
            EngineObject.Destroy(area.mesh);
            area.mesh = null;
            area.isMeshGenerated = false;
            return false;
        }
        if (!area.isMeshGenerated)
        {
            var border = AreaCollection.cacheBorders;
            collection.GetAreaBorder(areaIdx, border);
            GenerateMesh(ref area.mesh, border, worldSpace: false);
            area.isMeshGenerated = true;
        }
        if (area.mesh == null) return false;

        // The scripts choose the territory in whose colours the village blinks (unionId). With 0, it blinks in the neutral colour.
        var world = mapInst.world;
        var innerColor = world.resources!.neutraledAreasColor;
        var outerColor = innerColor;
        if (village.unionId != 0 && GetUnion(village.unionId, createIfNotExist: false) is { } union)
        {
            innerColor = union.innerColor;
            outerColor = union.outerColor;
        }
        else if (village.unionId != 0 && missingUnions.Add(village.unionId))
            DebugUtil.LogE($"AreaUnion [unionId={village.unionId}] is empty!");

        // The curve of the brightness begins again when it has ended. A constant curve has no duration, so read it at the time 0.
        var blinkCurve = world.borderBlinkCurve;
        var blinkTime = blinkCurve.Duration > 0f ? (float)(Clock.PreciseRealTime % blinkCurve.Duration) : 0f;
        var brightness = blinkCurve.Count > 0 ? blinkCurve.Evaluate(blinkTime) : 1f;
        AreaCollection.materialPB.SetColor(MapShader.TargetOuterColor, outerColor * brightness);
        AreaCollection.materialPB.SetColor(MapShader.TargetInnerColor, innerColor * brightness);
        // The outline is drawn to a texture from above, so its height makes no difference.
        cb.DrawMesh(area.mesh, PlaceOnMap(height: 1f), mat, block: AreaCollection.materialPB);
        return true;
    }

    /// <summary>
    /// Draws the roads of a village, except those that were already drawn in this frame for the village at their other end.
    /// </summary>
    public void DrawAreaPaths(int areaIdx, Material?[] matDict, int layer, float pathWidthWeight)
    {
        if (collection.GetAreaFromIdx(areaIdx) is not { } area) return;
        // The neighbours to which a road leads come last in the list.
        for (var i = (int)area.neighboursForPathOffset; i < area.neighbourCount; i++)
        {
            if (collection.GetAreaPath(areaIdx, area.neighbours![i]) is not { isDrawing: false } path) continue;
            path.isDrawing = true;
            // The map file may contain an unknown type of road, which has no material and is not drawn.
            if (path.pathType >= matDict.Length || matDict[path.pathType] is not { } material || !material.IsAlive()) continue;
            material.SetFloat(MapShader.LineWidthWeight, pathWidthWeight);
            path.GenerateMesh();
            DrawLine(path.mesh, material, layer);
        }
    }

    /// <summary>Marks the roads of a village as not drawn, so that they are drawn again in the next frame.</summary>
    public void ClearAreaPathFlags(int areaIdx)
    {
        if (collection.GetAreaFromIdx(areaIdx) is not { } area) return;
        // The neighbours to which a road leads come last in the list.
        for (var i = (int)area.neighboursForPathOffset; i < area.neighbourCount; i++)
            collection.GetAreaPath(areaIdx, area.neighbours![i])?.isDrawing = false;
    }

    /// <summary>Draws the railways and highways of the map on its thumbnail.</summary>
    /// <param name="matDict">The materials, indexed by the type of the path.</param>
    /// <param name="scale">Outer radius of a node, which is the unit in which the points of a path are stored.</param>
    public void DrawThumbnailAreaPaths(Material?[] matDict, int layer, float scale)
    {
        foreach (var path in collection.specialAreaPaths.paths)
        {
            if ((uint)path.type >= (uint)matDict.Length) continue;
            var material = matDict[(int)path.type];
            if (material.IsAlive()) DrawLine(path.GetMesh(scale), material, layer);
        }
    }

    /// <summary>Fills a list with the corners at which the sides of a border begin.</summary>
    /// <param name="worldSpace">True for positions in the world, and false for positions relative to the centre of the map.</param>
    public void GetBorderWorld(List<int> borders, List<Vector2> wborder, bool worldSpace)
    {
        wborder.Clear();
        wborder.EnsureCapacity(borders.Count + 1);
        var map = collection.manager!;
        foreach (var side in borders)
        {
            AreaHelper.UnpackData(side, out var node, out var dir);
            var (x, y) = collection.GetLocalCoord(node);
            var centre = worldSpace ? mapInst.GetNodePosition(x, y) : map.GetNodePosition(x, y);
            // Sides and corners are both numbered clockwise. A side begins at the corner with the number of the side before it.
            var cornerIndex = (dir + Hexagon.DirectionCount - 1) % Hexagon.DirectionCount;
            wborder.Add(Hexagon.GetHexCorner(centre, map.OuterRadius, cornerIndex));
        }
    }

    /// <summary>Builds a ribbon along a border as a single mesh.</summary>
    public void GenerateMesh(ref Mesh? mesh, List<int> borders, bool worldSpace)
    {
        GetBorderWorld(borders, AreaCollection.cacheBorderPosition, worldSpace);
        var smoothBorder = SmoothBorder(AreaCollection.cacheBorderPosition);
        MiscUtil.GenerateAreaBorder2D(ref mesh, smoothBorder, BorderHeight, closed: true);
    }

    /// <summary>
    /// Builds a ribbon along a border in world coordinates. A long ribbon is split into several meshes, because the number of vertices in a
    /// mesh is limited.
    /// </summary>
    /// <param name="bmin">Lowest x and z of the points of the border. The width of the ribbon is not included.</param>
    /// <param name="bmax">Highest x and z of the points of the border.</param>
    public void GenerateMesh(List<Mesh> meshes, List<int> borders, out Vector2 bmin, out Vector2 bmax)
    {
        var points = AreaCollection.cacheBorderPosition;
        GetBorderWorld(borders, points, worldSpace: true);
        var smoothBorder = SmoothBorder(points);
        bmin = points[0];
        bmax = points[0];
        foreach (var point in points)
        {
            bmin = Vector2.Min(bmin, point);
            bmax = Vector2.Max(bmax, point);
        }
        MiscUtil.GenerateAreaBorder2D(meshes, smoothBorder, BorderHeight, closed: true);
    }

    /// <summary>Closes and smooths a border. The points themselves are changed, and the smooth curve through them is returned.</summary>
    List<Vector2> SmoothBorder(List<Vector2> points)
    {
        MathUtils.Smooth(points, SmoothPasses);
        // Repeat the first point at the end, which closes the border. With `loop`, the curve is also smooth at this point.
        points.Add(points[0]);
        var pointDistance = collection.manager!.OuterRadius * BorderStep;
        MathUtils.HermiteSpline(points, pointDistance, BorderTightness, loop: true, AreaCollection.cacheBorderSplines);
        return AreaCollection.cacheBorderSplines;
    }

    void DrawLine(Mesh? mesh, Material material, int layer)
    {
        if (mesh != null) Graphics.DrawMesh(mesh, PlaceOnMap(height: 0f), material, layer);
    }

    /// <summary>Returns the matrix that moves a mesh to the centre of the map.</summary>
    Matrix PlaceOnMap(float height) =>
        Matrix.Place(new(mapInst.worldPivot.X, height, mapInst.worldPivot.Y), Quaternion.Identity, Vector3.One);
}
