namespace Trelm.Map;

// Queries for scripts and other classes. Nodes are given in the grid of the world, by column and row or by index.
public sealed partial class World2D
{
    /// <summary>Indices of the nodes whose forest the scripts have removed.</summary>
    readonly HashSet<uint> removedForest = [];

    /// <summary>The height map of the ground in view.</summary>
    [Exposed] public BakeFrustumHmap Bakemap => bakeHeightCommand;

    /// <summary>Number of columns and rows in the grid of the world.</summary>
    [Exposed] public Int2 hexWorldGridSize => HexWorld.mapRange;

    /// <summary>Matrix that converts axial coordinates of nodes (see <see cref="Hexagon"/>) to positions on the ground.</summary>
    [Exposed] public Vector4 hexToWorldM => HexWorld.transform.m0.ToVector();

    /// <summary>Matrix that converts positions on the ground to axial coordinates of nodes (see <see cref="Hexagon"/>).</summary>
    [Exposed] public Vector4 hexFromWorldM => HexWorld.transform.m1.ToVector();

    /// <summary>Index of the tag that villages in the war zone have.</summary>
    public static int GetAreaTagIndexOfWarZone() => 4;

    [Exposed] public float GetOceanHeight() => mapInst?.mapInfo.oceanHeight ?? 0f;
    [Exposed] public float GetLandHeight() => mapInst?.mapInfo.landHeight ?? 0f;
    [Exposed] public float GetWaveHeight() => mapInst?.mapInfo.waveHeight ?? 0f;
    [Exposed] public float GetWaveSpeed() => mapInst?.mapInfo.waveSpeed ?? 0f;

    /// <summary>Returns the map that contains a node, or the map that is shown if no map does.</summary>
    public SectorManagerInstance? GetMapFromNode(int ix, int iy)
    {
        if (mapInst?.IsInMap(ix, iy) == true) return mapInst;
        for (var i = 0; i < mapInstances.Count; i++)
        {
            var map = mapInstances.GetAt(i).Value;
            if (map.IsInMap(ix, iy)) return map;
        }
        return mapInst;
    }

    /// <summary>Returns the index of a node. The indices run row by row through the grid of the world.</summary>
    [Exposed] public uint GetNodeIndex(int ix, int iy) => (uint)(ix + iy * HexWorld.mapRange.X);

    /// <summary>Returns the column and row of a node.</summary>
    [Exposed]
    public Int2 GetNodeCoord(uint index)
    {
        var width = (uint)HexWorld.mapRange.X;
        return width == 0 ? new((int)index, 0) : new((int)(index % width), (int)(index / width));
    }

    /// <summary>Returns the node at a position on the ground.</summary>
    [Exposed]
    public Int2 GetNodeCoord(float x, float z) =>
        mapInst is { } map ? map.GetNodeCoord(x, z) + map.virtualNodePivot : Hexagon.ROffsetFromWorld(x, z, HexWorld.transform);

    /// <summary>Returns the position on the ground of a node's centre.</summary>
    [Exposed]
    public Vector2 GetPosition(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        return GetPosition(x, y);
    }

    /// <inheritdoc cref="GetPosition(uint)"/>
    [Exposed]
    public Vector2 GetPosition(int ix, int iy)
    {
        if (GetMapFromNode(ix, iy) is not { } map) return Hexagon.ROffsetToWorld(ix, iy, HexWorld.transform);
        return map.GetNodePosition(ix - map.virtualNodePivot.X, iy - map.virtualNodePivot.Y);
    }

    /// <summary>Returns true when units can stand on a node.</summary>
    [Exposed]
    public bool IsReachable(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        return IsReachable(x, y);
    }

    /// <inheritdoc cref="IsReachable(uint)"/>
    [Exposed] public bool IsReachable(int ix, int iy) => GetMapFromNode(ix, iy)?.IsReachable(ix, iy) ?? false;

    [Exposed] public bool IsForestRemoved(uint index) => removedForest.Contains(index);

    /// <summary>Removes the forest of a node, for example because something is built there.</summary>
    [Exposed]
    public void RemoveForest(uint index)
    {
        var (x, y) = GetNodeCoord(index);
        if (removedForest.Contains(index)) return;
        var isRemoved = GetMapFromNode(x, y)?.RemoveForest(x, y) == true;
        if (isRemoved) removedForest.Add(index);
    }

    /// <summary>Forgets that the scripts have removed the forest of a node.</summary>
    /// <param name="restore">
    /// True to show the hidden forest again. Use false if the decorations of the node were just released: the next ones include a forest.
    /// </param>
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

    /// <summary>Returns the material for the footprints of soldiers on the map that is shown.</summary>
    public Material? GetHumanoidFootPrintMat() => BiomeResources.humanoidFootPrintMat;

    /// <summary>Returns the material for the tracks of vehicles on the map that is shown.</summary>
    public Material? GetVehicleFootPrintMat() => BiomeResources.vehicleFootPrintMat;

    /// <summary>Materials of roads and tracks on the map that is shown, or the default ones if the map has no complete set.</summary>
    BiomeBasedResources BiomeResources =>
        mapInst?.mapInfo.biomeBaseData is { } mapMaterials && mapMaterials.IsValid() ? mapMaterials : resources!.defaultBiomeBasedData;
}
