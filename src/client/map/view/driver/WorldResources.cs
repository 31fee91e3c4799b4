namespace Trelm.Map;

/// <summary>The materials and colours of the world map, set in its scene. <see cref="MapShader"/> names what their shaders get.</summary>
public sealed class WorldResources : Component
{
    /// <summary>For the picture of the heights in view.</summary>
    public Material? bakeLandHeightMat, bakeGlobalHeightMat, bakeGlobalHeightNormalMat;

    public Material? oceanMaterial, riverBankMaterial;

    /// <summary>The grid.</summary>
    public Material? terrainOutline;

    /// <summary>Draw the territories' borders into their target; those named "alpha", how strong they are.</summary>
    public Material? areaBorderMaterial, areaBorderAlphaMaterial, areaBorderAnimMaterial, areaBorderAnimAlphaMaterial,
        areaBorderAnimUnionMaterial, areaBorderAnimUnionAlphaMaterial, areaBorderDilatingMaterial, areaBorderGradientMaterial;

    /// <summary>Lays the border target over the ground.</summary>
    public Material? areaBorderPostMaterial;

    public Material? thumbnailIconMat, trenchLineMat, customCityLineMat, thumbnailProsperityLevelMat;

    /// <summary>Roads as they are seen from afar, by type.</summary>
    public Material?[] thumbnailAreaPathMats = [];

    /// <summary>Lines between cities, by level.</summary>
    public Material?[] globalMapCityLineMats = [];

    /// <summary>Land that no road joins to a base of its territory, and land of nobody.</summary>
    public Color obsoletedAreasColor = Color.Grey, neutraledAreasColor = Color.White;

    public List<Color> ProsperityLevelColor = [];

    /// <summary>For maps without their own.</summary>
    public BiomeBasedResources defaultBiomeBasedData = new();
}
