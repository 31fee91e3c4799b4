using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Shell;

/// <summary>Gives scripts access to the world map. Without a map, queries return neutral values and all other methods do nothing.</summary>
/// <remarks>
/// Each city has its own map. An area id is the number of a node in the whole world. Village ids start at 1 here, but at 0 inside the map's
/// classes. A union is the territory of one owner, which consists of villages.
/// </remarks>
[Exposed]
public static class LuaAssistantAreaUtil
{
    /// <summary>Shortest time in seconds in which the fog can change.</summary>
    const float ShortestBlending = 0.01f;

    static World2D? World => MapMgr.Instance.hexWorld;

    /// <summary>Returns the <see cref="BiomeType"/> of the current map as a number.</summary>
    public static int GetMapBiomeTypeName() => (int)(World?.mapInst?.mapInfo.biomeType ?? default);

    /// <summary>Removes the forest from a node, if there is any.</summary>
    public static void TryRemoveForest(uint inAreaId) => AreaUtil.TryRemoveForest(inAreaId);

    /// <summary>Shows or hides the tracks that units leave on the ground.</summary>
    public static void SetGroundTrailActive(bool inActive) => GroundTrailsManager.instance.SetActive(inActive);

    /// <summary>Rebuilds a union from the given villages.</summary>
    /// <param name="bases">Ids of the villages that are bases of the union.</param>
    /// <param name="others">Ids of all its other villages.</param>
    public static void InitUnion(int cityId, int unionId, int[] bases, int[] others) =>
        VillagesOf(cityId)?.InitUnion(unionId, FromZero(bases), FromZero(others));

    /// <summary>Sets the colours on the inner and on the outer side of a union's border.</summary>
    public static void SetUnionColor(
        int cityId, int unionId, float innerR, float innerG, float innerB, float innerA,
        float outerR, float outerG, float outerB, float outerA)
    {
        Color inner = new(innerR, innerG, innerB, innerA);
        Color outer = new(outerR, outerG, outerB, outerA);
        VillagesOf(cityId)?.SetUnionColor(unionId, inner, outer);
    }

    /// <summary>Sets whether the land of a village blinks, and the union in whose colour it does.</summary>
    public static void SetBlinking(int cityId, int villageId, int unionId, bool blinking)
    {
        if (VillagesOf(cityId)?.GetAreaFromIdx(villageId - 1) is not { } village) return;
        village.unionId = unionId;
        village.isBlinking = blinking;
    }

    /// <summary>Adds a village to the union of a player.</summary>
    /// <param name="animating">Ignored: the change is always animated.</param>
    public static void ExpandVillageUnion(int cityId, int playerId, int villageId, bool isBase, bool animating) =>
        VillagesOf(cityId)?.ExpandUnion(playerId, villageId - 1, isBase, animating: true);

    /// <summary>Removes a village from its union.</summary>
    /// <param name="animating">Ignored: the change is always animated.</param>
    public static void CollapseVillageUnion(int cityId, int playerId, int villageId, bool animating) =>
        VillagesOf(cityId)?.CollapseUnion(playerId, villageId - 1, animating: true);

    /// <summary>
    /// Returns true when a village, or a neighbour of it in the given union, is connected to a base. Bases are the villages that
    /// <see cref="InitUnion"/> and <see cref="ExpandVillageUnion"/> mark as such.
    /// </summary>
    public static bool IsConnectedToUnion(int cityId, int unionId, int villageId) =>
        VillagesOf(cityId)?.IsConnectedToUnion(unionId, villageId - 1) ?? false;

    /// <summary>
    /// Returns to which city and village a node, which is one hexagon of the map, belongs: the id of the city in X, and that of the village
    /// in Y. The village is 0 when the node belongs to none.
    /// </summary>
    /// <param name="inRowIdx">The node's x coordinate in the grid of the map. Despite the name, this is its column.</param>
    /// <param name="inColIdx">The node's y coordinate, which is its row.</param>
    public static Vector2 GetCityVillageId(int inRowIdx, int inColIdx)
    {
        if (World?.GetMapFromNode(inRowIdx, inColIdx) is not { } city) return default;
        var villageId = city.GetAreaIdx(inRowIdx, inColIdx) + 1;
        return new(city.id, villageId);
    }

    /// <summary>Returns the visible nodes that nobody can cross, or null without a map.</summary>
    public static List<uint>? GetObstructedNodes() => World?.Bakemap.ObstructedNodes;

    public static void SetShowProsperityLevel(bool isShow) => World?.showThumbnailProsperityLevel = isShow;

    public static void SetShowAreaBorder(bool isShow) => World?.showAreaBorder = isShow;

    /// <summary>
    /// Returns the bounds of the current map on the ground, whose y is the z axis of the world. Without a map, all values are 0.
    /// </summary>
    public static void GetCurrentMapBounds(out float minX, out float minY, out float maxX, out float maxY)
    {
        var map = World?.mapInst;
        var min = map?.worldMin ?? default;
        var max = map?.worldMax ?? default;
        minX = min.X;
        minY = min.Y;
        maxX = max.X;
        maxY = max.Y;
    }

    public static void SetFogOfWarVisible(bool visible) => Fog?.visible = visible;

    /// <summary>Lets the next change of the fog appear at once instead of being blended in.</summary>
    public static void RefreshFogOfWarImmediately() => Fog?.refreshImmediately = true;

    /// <summary>Lifts the whole fog, or restores it.</summary>
    public static void SetFogOfWarAllVisible(bool fullyVisible)
    {
        if (World is not null) FogOfWarUtil.SetFogFullyVisible(fullyVisible);
    }

    /// <summary>Copies the fog around a node, for the effect that lifts the fog there. The maximum coordinates are not used.</summary>
    public static void CopyFowTexture(int minCoordX, int minCoordY, int maxCoordX, int maxCoordY) =>
        Fog?.CopyCurrentFogTexture(new(minCoordX, minCoordY), new(maxCoordX, maxCoordY));

    /// <summary>Sets in how many seconds a change of the fog is blended in.</summary>
    public static void SetFogOfWarBlendingTime(float time) => Fog?.percentagePerSec = 1f / MathF.Max(time, ShortestBlending);

    /// <summary>Draws a mesh on a node, in this frame only.</summary>
    public static void DrawGrid(uint id, Quaternion rot, Mesh mesh, Material mat, PropertyBlock? pb)
    {
        if (World is not null) Graphics.DrawMesh(mesh, Matrix.Place(AreaUtil.CalcAreaPos(id), rot, Vector3.One), mat, block: pb);
    }

    /// <summary>
    /// Returns the buildings that the fog hides in a rectangle of the ground. The next call of this method or <see cref="GetFogBoxes"/>
    /// overwrites the returned list.
    /// </summary>
    public static List<AreaFogPoint>? GetFogBuildings(float minX, float minY, float maxX, float maxY)
    {
        World?.mapInst?.GetFogBuildings(World.cachedFogPoints, new(minX, minY), new(maxX, maxY));
        return World?.cachedFogPoints;
    }

    /// <summary>
    /// Like <see cref="GetFogBuildings"/>, but returns the boxes that the fog hides. Both methods return the same list, so this call
    /// overwrites an earlier result.
    /// </summary>
    public static List<AreaFogPoint>? GetFogBoxes(float minX, float minY, float maxX, float maxY)
    {
        World?.mapInst?.GetFogBoxes(World.cachedFogPoints, new(minX, minY), new(maxX, maxY));
        return World?.cachedFogPoints;
    }

    /// <summary>Returns true when the village to which the node with these coordinates belongs lies in the war zone.</summary>
    public static bool IsAreaIdInBattleLine(int x, int y)
    {
        if (World?.GetMapFromNode(x, y) is not { } city) return false;
        var villageIndex = city.GetAreaIdx(x, y);
        return city.IsWithinAreaTag(villageIndex, World2D.GetAreaTagIndexOfWarZone());
    }

    /// <summary>Returns the position of the node in the centre of a city's village.</summary>
    /// <param name="idx">Index of the village in the city, starting at 0, unlike the village ids of the other methods.</param>
    public static Int2 GetAreaFromIdx(int cityId, int idx) => VillagesOf(cityId)?.GetAreaFromIdx(idx)?.area.center ?? default;

    static FogOfWarManager? Fog => World is null ? null : FogOfWarManager.Instance;

    static AreaCollectionInstance? VillagesOf(int cityId) => World?.GetMapFromID(cityId)?.collectionInst;

    /// <summary>Converts village ids, which start at 1, to the indices of the map's classes, which start at 0.</summary>
    static List<int> FromZero(int[] villageIds) => [.. villageIds.Select(static id => id - 1)];
}
