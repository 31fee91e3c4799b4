namespace Trelm.Map;

/// <summary>What roads and tracks look like on a kind of ground.</summary>
public sealed class BiomeBasedResources
{
    public BiomeType type = BiomeType.Grassland;
    public Material? areaPathBaseMat, areaPathRailMat, areaPathHighwayMat;
    public Material? humanoidFootPrintMat, vehicleFootPrintMat;

    Material?[]? areaPathMats;

    /// <summary>By the type of the road; the same array each time.</summary>
    public Material?[] GetAreaPathMats() => areaPathMats ??= [areaPathBaseMat, areaPathRailMat, areaPathHighwayMat];

    public bool IsValid() => areaPathBaseMat != null && areaPathRailMat != null && areaPathHighwayMat != null && humanoidFootPrintMat != null && vehicleFootPrintMat != null;
}
