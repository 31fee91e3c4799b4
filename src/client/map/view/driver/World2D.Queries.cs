namespace Trelm.Map;

// What others ask of the world. Nodes are those of the world, by column and row or by number.
public sealed partial class World2D
{
    /// <summary>Nodes whose forest the scripts have felled.</summary>
    readonly HashSet<uint> removedForest = [];

    /// <summary>The heights in view.</summary>
    [Exposed] public BakeFrustumHmap Bakemap => bakeHeightCommand;

    [Exposed] public Int2 hexWorldGridSize => HexWorld.mapRange;

    /// <summary>From axial coordinates to the ground, and back.</summary>
    [Exposed] public Vector4 hexToWorldM => HexWorld.transform.m0.ToVector();

    /// <inheritdoc cref="hexToWorldM"/>
    [Exposed] public Vector4 hexFromWorldM => HexWorld.transform.m1.ToVector();

    /// <summary>The tag of villages in the war zone.</summary>
    public static int GetAreaTagIndexOfWarZone() => 4;

    [Exposed] public float GetOceanHeight() => mapInst?.mapInfo.oceanHeight ?? 0f;
    [Exposed] public float GetLandHeight() => mapInst?.mapInfo.landHeight ?? 0f;
    [Exposed] public float GetWaveHeight() => mapInst?.mapInfo.waveHeight ?? 0f;
    [Exposed] public float GetWaveSpeed() => mapInst?.mapInfo.waveSpeed ?? 0f;

    /// <summary>The map that has a node, or else the one that is shown.</summary>
    public SectorManagerInstance? GetMapFromNode(int ix, int iy)
    {
        if (mapInst?.IsInMap(ix, iy) != true)
            for (var i = 0; i < mapInstances.Count; i++)
                if (mapInstances.GetAt(i).Value is var map && map.IsInMap(ix, iy)) return map;
        return mapInst;
    }

    [Exposed] public uint GetNodeIndex(int ix, int iy) => (uint)(ix + iy * HexWorld.mapRange.X);

    [Exposed]
    public Int2 GetNodeCoord(uint index)
    {
        var width = (uint)HexWorld.mapRange.X;
        return width == 0 ? new((int)index, 0) : new((int)(index % width), (int)(index / width));
    }

    /// <summary>The node under a point of the ground.</summary>
    [Exposed] public Int2 GetNodeCoord(float x, float z) => mapInst is { } map ? map.GetNodeCoord(x, z) + map.virtualNodePivot : Hexagon.ROffsetFromWorld(x, z, HexWorld.transform);

    /// <summary>The middle of a node on the ground.</summary>
    [Exposed]
    public Vector2 GetPosition(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        return GetPosition(x, y);
    }

    /// <inheritdoc cref="GetPosition(uint)"/>
    [Exposed]
    public Vector2 GetPosition(int ix, int iy) =>
        GetMapFromNode(ix, iy) is { } map ? map.GetNodePosition(ix - map.virtualNodePivot.X, iy - map.virtualNodePivot.Y) : Hexagon.ROffsetToWorld(ix, iy, HexWorld.transform);

    [Exposed]
    public bool IsReachable(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        return IsReachable(x, y);
    }

    [Exposed] public bool IsReachable(int ix, int iy) => GetMapFromNode(ix, iy)?.IsReachable(ix, iy) ?? false;

    [Exposed] public bool IsForestRemoved(uint index) => removedForest.Contains(index);

    [Exposed]
    public void RemoveForest(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        if (!removedForest.Contains(index) && GetMapFromNode(x, y)?.RemoveForest(x, y) == true) removedForest.Add(index);
    }

    /// <param name="restore">Shows it again; otherwise its removal is only forgotten.</param>
    [Exposed]
    public void RestoreForest(uint index, bool restore)
    {
        if (!removedForest.Remove(index) || !restore) return;
        var (x, y) = GetNodeCoord(index);
        GetMapFromNode(x, y)?.RestoreForest(x, y);
    }

    [Exposed]
    public void EnabelCityLight(bool enable)
    {
        if (mapCityLight != null) mapCityLight.SetActive(enable);
    }

    /// <summary>What tracks look like on the ground of the map that is shown.</summary>
    public Material? GetHumanoidFootPrintMat() => BiomeResources.humanoidFootPrintMat;

    /// <inheritdoc cref="GetHumanoidFootPrintMat"/>
    public Material? GetVehicleFootPrintMat() => BiomeResources.vehicleFootPrintMat;

    BiomeBasedResources BiomeResources => mapInst?.mapInfo.biomeBaseData is { } own && own.IsValid() ? own : resources!.defaultBiomeBasedData;
}
