using Trelm.Map;

namespace Trelm.Battle;

/// <summary>What the battle asks of the map that is shown; without one the answers are neutral. An area is a node of the whole world.</summary>
public static class AreaUtil
{
    static World2D? World => MapMgr.Instance.hexWorld;

    /// <summary>The ground of the city that is shown; a plain without a map is a meadow.</summary>
    public static BiomeType Biome => World?.mapInst?.mapInfo?.biomeType ?? BiomeType.Grassland;

    public static Vector3 CalcAreaPos(uint areaId)
    {
        if (World is not { } world) return default;
        var place = world.GetPosition(areaId);
        return new(place.X, 0f, place.Y);
    }

    /// <summary>In nodes.</summary>
    public static int CalcDistBetweenAreaId(uint areaId0, uint areaId1) =>
        World is { } world ? Hexagon.DistanceROffset(world.GetNodeCoord(areaId0), world.GetNodeCoord(areaId1)) : 0;

    /// <summary>Ways lead over water by bridges alone.</summary>
    public static bool IsBridge(uint areaId) => World is { } world && IsBridge(world, world.GetNodeCoord(areaId));

    /// <summary>Whether one leads from place to place, as the crow flies.</summary>
    public static bool IsBridgeBetween(Vector3 from, Vector3 to)
    {
        if (World is not { } world) return false;
        foreach (var node in Hexagon.GetLineROffsetIter(world.GetNodeCoord(from.X, from.Z), world.GetNodeCoord(to.X, to.Z)))
            if (IsBridge(world, node)) return true;
        return false;
    }

    public static void TryRemoveForest(uint areaId) => World?.RemoveForest(areaId);

    static bool IsBridge(World2D world, Int2 node) => world.GetMapFromNode(node.X, node.Y)?.IsObstructed(node.X, node.Y) == true;
}
