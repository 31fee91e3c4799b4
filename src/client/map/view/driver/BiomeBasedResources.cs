namespace Trelm.Map;

/// <summary>The materials of roads and of the tracks that units leave, for one kind of ground.</summary>
public sealed class BiomeBasedResources
{
    public BiomeType type = BiomeType.Grassland;
    public Material? areaPathBaseMat, areaPathRailMat, areaPathHighwayMat;
    public Material? humanoidFootPrintMat, vehicleFootPrintMat;

    Material?[]? areaPathMats;

    /// <summary>Returns the materials of roads, indexed by the type of the road. Every call returns the same array.</summary>
    public Material?[] GetAreaPathMats() => areaPathMats ??= [areaPathBaseMat, areaPathRailMat, areaPathHighwayMat];

    /// <summary>Returns true when all materials are set.</summary>
    public bool IsValid() =>
        areaPathBaseMat != null && areaPathRailMat != null && areaPathHighwayMat != null
        && humanoidFootPrintMat != null && vehicleFootPrintMat != null;
}
