using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Tells the battle what the current map looks like at a place. Without a map, there are no obstacles, and all positions and distances are
/// zero. An area id is the id of a node, which is one hexagon of the map.
/// </summary>
public static class AreaUtil
{
    static World2D? World => MapMgr.Instance.hexWorld;

    /// <summary>The kind of ground around the city that is shown, or grassland without a map.</summary>
    public static BiomeType Biome => World?.mapInst?.mapInfo?.biomeType ?? BiomeType.Grassland;

    /// <summary>Returns the world position of a map node.</summary>
    public static Vector3 CalcAreaPos(uint areaId)
    {
        if (World is not { } world) return default;
        var position = world.GetPosition(areaId);
        return new(position.X, 0f, position.Y);
    }

    /// <summary>Returns the distance between two map nodes, as the number of steps from node to node.</summary>
    public static int CalcDistBetweenAreaId(uint areaId0, uint areaId1) =>
        World is { } world ? Hexagon.DistanceROffset(world.GetNodeCoord(areaId0), world.GetNodeCoord(areaId1)) : 0;

    /// <summary>Returns true if a river or a mountain blocks the node. A path can lead over such a node only on a bridge.</summary>
    public static bool NeedsBridge(uint areaId) => World is { } world && NeedsBridge(world, world.GetNodeCoord(areaId));

    /// <summary>
    /// Returns true if a river or a mountain blocks the straight line between two positions, so that a figure needs a bridge there.
    /// </summary>
    public static bool NeedsBridgeBetween(Vector3 from, Vector3 to)
    {
        if (World is not { } world) return false;
        var firstNode = world.GetNodeCoord(from.X, from.Z);
        var lastNode = world.GetNodeCoord(to.X, to.Z);
        foreach (var node in Hexagon.GetLineROffsetIter(firstNode, lastNode))
            if (NeedsBridge(world, node)) return true;
        return false;
    }

    public static void TryRemoveForest(uint areaId) => World?.RemoveForest(areaId);

    static bool NeedsBridge(World2D world, Int2 node) => world.GetMapFromNode(node.X, node.Y)?.IsObstructed(node.X, node.Y) == true;
}
