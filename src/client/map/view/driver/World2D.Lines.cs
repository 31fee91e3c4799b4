using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

// Draws the lines between the cities of the global map, and the trenches of the other maps.
public sealed partial class World2D
{
    /// <summary>Height at which the lines between cities are drawn, so that the ground does not hide them.</summary>
    const float CityLineHeight = 10f;

    /// <summary>Height at which the highlighted route is drawn, so that the lines between cities do not hide it.</summary>
    const float RouteHeight = 13f;

    /// <summary>Height above the ground at which the lines of the trenches lie.</summary>
    const float TrenchHeight = 4f;

    /// <summary>Height above the ground of the signs at both ends of a trench. They lie just above the line.</summary>
    const float TrenchEndHeight = 4.1f;

    /// <summary>Size of the signs at both ends of a trench. The long side of a sign lies across the trench.</summary>
    const float TrenchEndLength = 12f, TrenchEndWidth = 2f;

    /// <summary>Pairs of cities whose lines are highlighted.</summary>
    readonly List<Int2> highlightCityLines = [];

    /// <summary>Shader values of the highlighted lines, one block for each. The blocks are used again in every frame.</summary>
    readonly List<PropertyBlock> materialPropertyBLocks = [];

    /// <summary>
    /// The lines between cities that form the highlighted route, in their order. All other entries are null. The array grows when a route
    /// has more lines.
    /// </summary>
    CityLineData?[] customCityLineMeshData = new CityLineData?[15];

    /// <summary>For each index of a line material, true when these lines are visible from the current height of the camera.</summary>
    bool[] cityLineLevelvisible = [];

    /// <summary>True while a route is shown.</summary>
    bool customCityLineMeshValid;

    /// <summary>Seconds since the highlighted lines were set.</summary>
    float cityLineLocalTime;

    /// <summary>
    /// How far the light has travelled on the highlighted route: 0 is the start of the route, and 1 its end. The number keeps rising
    /// afterwards.
    /// </summary>
    float localCustomLineTime;

    /// <summary>Speed of the light on the highlighted route: the part of the route that the light travels in one second.</summary>
    float localCustomLineSpeed;

    /// <summary>
    /// Returns the position of the global map in the world. The game sets this function, because the position comes from its configuration.
    /// </summary>
    public static Func<Vector3>? GlobalMapOffset { get; set; }

    /// <summary>Server time in seconds at which the trenches are hidden.</summary>
    public static double trenchEndTime;

    /// <summary>True while the trenches are shown.</summary>
    public static bool trenchVisible;

    /// <summary>The camera that shows the global map, or null as long as none was found.</summary>
    public Camera? globalMapCamera { get; private set; }

    /// <summary>Shows the trenches until a server time in seconds.</summary>
    [Exposed]
    public static void SetTrenchEndTime(int seconds)
    {
        trenchVisible = true;
        trenchEndTime = seconds;
    }

    /// <summary>Hides the trenches when their time is over.</summary>
    [Exposed]
    public void UpdateTrenchLines()
    {
        if (trenchVisible && trenchEndTime - TimeStampUtil.GetServerTime() / 1000.0 <= 0) trenchVisible = false;
    }

    [Exposed] public void SetCityLineVisible(bool visible) => showCityLine = visible;

    /// <summary>Lights up a route on the global map. Each pair holds the indices of two cities that a line connects.</summary>
    /// <param name="time">
    /// Seconds until the light has travelled from the start of the route to its end. With 0, the light stays at the start.
    /// </param>
    [Exposed]
    public void ShowCustomCityLines(List<Int2>? pairs, float time)
    {
        pairs ??= [];
        localCustomLineSpeed = time == 0f ? 0f : 1f / time;
        customCityLineMeshValid = pairs.Count > 0;
        if (!customCityLineMeshValid || globalMapData == null) return;
        if (customCityLineMeshData.Length < pairs.Count) customCityLineMeshData = new CityLineData?[pairs.Count * 2];
        Array.Clear(customCityLineMeshData);

        // Find the line for each pair of cities. A pair can name the cities in the opposite order, and the route then follows the line from
        // its end to its start.
        foreach (var line in globalMapData.cityLines)
        {
            var forwardIndex = pairs.IndexOf(new(line.startIdx, line.endIdx));
            var reverseIndex = pairs.IndexOf(new(line.endIdx, line.startIdx));
            var isReverse = reverseIndex >= 0;
            var indexInRoute = isReverse ? reverseIndex : forwardIndex;
            if (indexInRoute < 0) continue;
            customCityLineMeshData[indexInRoute] = new() { mapLines = line.line, isReverse = isReverse };
        }
        MapLines.MergeLineMesh(customCityLineMeshData, pairs.Count, scale: 1f);
        localCustomLineTime = 0f;
    }

    /// <summary>Highlights the lines between the given pairs of cities with a flowing animation, and darkens all other lines.</summary>
    [Exposed]
    public void UpdateGlobalMapHightlightCity(List<Int2> pairs)
    {
        highlightCityLines.Clear();
        highlightCityLines.AddRange(pairs);
        cityLineLocalTime = 0f;
    }

    /// <summary>
    /// Converts a row of the screen from the curved global map to a flat one: returns the row at which the same point would be without
    /// curvature.
    /// </summary>
    [Exposed]
    public float CalculateOriginScreenY(float row)
    {
        RefreshGlobalMapCamera();
        if (globalMapCamera == null) return row;
        var middleRow = Screen.Height / 2;
        var curvature = globalMapCurve.Evaluate(globalMapCamera.Transform.Position.Y) / curvedDistance / curvedDistance;

        // The curved map is lower on the screen than the flat one, and also compressed by curvedFactor: a point that is x rows above the
        // middle of the flat map is drawn (x - curvature * x²) / curvedFactor rows above the middle. Solve this equation for x.
        var discriminant = 1f + curvedFactor * (row - middleRow) * -4f * curvature;
        // The solution divides by the curvature, so keep the row if there is none. Also keep it if no point of the map is drawn there.
        if (curvature == 0f || discriminant < 0f) return row;
        return middleRow + (1f - MathF.Sqrt(discriminant)) / (2f * curvature);
    }

    /// <summary>
    /// Returns the index of the material for a line between cities. There is one material for each pair of city levels. The result is 0 for
    /// values that do not stand for a single pair.
    /// </summary>
    public static int GetGlobalMapCityLineMatIndex(CityLineLayer layer)
    {
        var isSingleLayer = layer is > CityLineLayer.None and <= CityLineLayer.Layer44 && BitOperations.IsPow2((int)layer);
        return isSingleLayer ? BitOperations.TrailingZeroCount((int)layer) : 0;
    }

    /// <summary>Finds the camera that shows the global map, unless it is already known.</summary>
    void RefreshGlobalMapCamera()
    {
        if (globalMapCamera != null) return;
        var globalMapMask = 1 << globalMapLayer;
        foreach (var camera in Camera.All)
            if ((camera.CullingMask & globalMapMask) != 0) globalMapCamera = camera;
    }

    /// <summary>
    /// Draws the lines between cities, and the route of <see cref="ShowCustomCityLines"/>. A line is drawn if it is highlighted or visible
    /// from the current height of the camera.
    /// </summary>
    /// <param name="isGlobalMap">False to draw only the route.</param>
    void UpdateGlobalMapCityLines(bool isGlobalMap)
    {
        cityLineLocalTime += Clock.Delta;
        if (globalMapCamera == null || globalMapData == null) return;
        UpdateLevels(globalMapCamera.Transform.Position.Y);
        var place = OnGlobalMap(CityLineHeight);
        var usedBlockCount = 0;
        var shownLines = isGlobalMap && showCityLine ? CollectionsMarshal.AsSpan(globalMapData.cityLines) : [];
        foreach (var line in shownLines)
        {
            var level = GetGlobalMapCityLineMatIndex(line.layer);
            if (level >= cityLineLevelvisible.Length) continue;
            if (resources!.globalMapCityLineMats[level] is not { } material) continue;
            if (line.line.GetMesh(scale: 1f) is not { } mesh) continue;

            var isForward = highlightCityLines.Contains(new(line.startIdx, line.endIdx));
            var isHighlighted = isForward || highlightCityLines.Contains(new(line.endIdx, line.startIdx));
            if (isHighlighted)
            {
                if (usedBlockCount == materialPropertyBLocks.Count) materialPropertyBLocks.Add(new());
                var block = materialPropertyBLocks[usedBlockCount];
                usedBlockCount++;
                block.SetFloat(MapShader.Alpha, 1f);
                // A negative speed lets the pattern flow from the start of the line to its end.
                block.SetFloat(MapShader.FlowSpeed, isForward ? -cityLineFlowSpeed : cityLineFlowSpeed);
                block.SetFloat(MapShader.HighlightAlphaSpeed, cityLineAlphaSpeed);
                block.SetFloat(MapShader.HighlightFactor, cityLineHightLightFactor);
                block.SetFloat(MapShader.HighlightLocalTime, cityLineLocalTime);
                Graphics.DrawMesh(mesh, place, material, globalMapLayer, block: block);
            }
            else if (cityLineLevelvisible[level]) Graphics.DrawMesh(mesh, place, material, globalMapLayer);
        }
        UpdateGlobalMapCustomCityLine();
    }

    /// <summary>
    /// Updates the visibility and the opacity of city lines. The lines of each level are visible between two heights of the camera, and
    /// fade near both.
    /// </summary>
    void UpdateLevels(float height)
    {
        var materials = resources!.globalMapCityLineMats;
        if (cityLineLevelvisible.Length != materials.Length) cityLineLevelvisible = new bool[materials.Length];
        for (var i = 0; i < materials.Length; i++)
        {
            // Lines without a range are never visible.
            var heightRange = i < globalMapCityLineRange.Length ? globalMapCityLineRange[i] : default;
            var minHeight = heightRange.X;
            var maxHeight = heightRange.Y;
            var isVisible = minHeight < height && height < maxHeight;
            cityLineLevelvisible[i] = isVisible;
            if (materials[i] is not { } material) continue;
            var distanceToLimit = MathF.Min(height - minHeight, maxHeight - height);
            var alpha = isVisible ? Math.Clamp(distanceToLimit / cityLineBlendSize, 0f, 1f) : 0f;
            var hasHighlight = highlightCityLines.Count > 0;
            // Lines that are not highlighted have no flowing pattern. The scan time says how much of a line is shown: 1 is all of it.
            material.SetFloat(MapShader.FlowSpeed, 0f);
            material.SetFloat(MapShader.ScanLocalTime, 1f);
            material.SetFloat(MapShader.Alpha, hasHighlight ? alpha * cityLineDarkFactor : alpha);
        }
    }

    /// <summary>Draws the route of <see cref="ShowCustomCityLines"/>, and moves the light that travels along it.</summary>
    void UpdateGlobalMapCustomCityLine()
    {
        if (!customCityLineMeshValid || MapLines.customMeshLine is not { } routeMesh) return;
        var material = resources!.customCityLineMat;
        if (!material.IsAlive()) return;
        localCustomLineTime += Clock.Delta * localCustomLineSpeed;
        material.SetFloat(MapShader.Alpha, 1f);
        material.SetFloat(MapShader.FlowSpeed, 0f);
        // The scan time is the part of the route that is shown, from 0 to 1. A light moves along the route at the end of this
        // part. From 1 on, the whole route is visible, and the light is gone.
        material.SetFloat(MapShader.ScanLocalTime, localCustomLineTime);
        Graphics.DrawMesh(routeMesh, OnGlobalMap(RouteHeight), material, globalMapLayer);
    }

    /// <summary>
    /// Draws the trenches of the map, and a sign at both ends of each. Trenches are only visible when the camera is at least at
    /// <see cref="trenchDisplayHeight"/>.
    /// </summary>
    /// <param name="layer">Render layer to which the trenches are drawn.</param>
    void DrawTrenchLines(int layer)
    {
        var cameraHeight = mainCamera!.Transform.Position.Y;
        if (!trenchVisible || cameraHeight < trenchDisplayHeight) return;
        if (mapInst is not { } map) return;
        var material = resources!.trenchLineMat;
        if (!material.IsAlive()) return;
        material.SetFloat(MapShader.Alpha, 1f);
        material.SetFloat(MapShader.UVSlices, thumbnailTrenchUVDis.Evaluate(cameraHeight));
        var place = Matrix.Place(new(map.worldPivot.X, TrenchHeight, map.worldPivot.Y), Quaternion.Identity, Vector3.One);
        foreach (var trench in map.mapInfo.trenchLines)
        {
            if (trench.GetMesh(thumbnailSpecialPathScale) is { } mesh) Graphics.DrawMesh(mesh, place, material, layer);
            if (!resources.thumbnailIconMat.IsAlive()) continue;
            trench.GetStartPosDir(out var startPosition, out var startAngle);
            DrawEnd(startPosition, startAngle);
            trench.GetEndPosDir(out var endPosition, out var endAngle);
            DrawEnd(endPosition, endAngle);
        }

        void DrawEnd(Vector3 positionOnMap, float angle)
        {
            var position = new Vector3(map.worldPivot.X + positionOnMap.X, TrenchEndHeight, map.worldPivot.Y + positionOnMap.Z);
            // The angle is counted counter-clockwise, but the rotation clockwise.
            var rotation = Rotation.Euler(0f, -angle, 0f);
            var scale = new Vector3(TrenchEndLength, 1f, TrenchEndWidth) * ScaleByHeight(cameraHeight);
            Graphics.DrawMesh(quadMesh!, Matrix.Place(position, rotation, scale), resources.thumbnailIconMat, layer);
        }
    }

    /// <summary>Returns the matrix that places a mesh on the global map, at a height above it.</summary>
    static Matrix OnGlobalMap(float height)
    {
        var offset = GlobalMapOffset?.Invoke() ?? default;
        return Matrix.Place(offset + Vector3.UnitY * height, Quaternion.Identity, Vector3.One);
    }
}
