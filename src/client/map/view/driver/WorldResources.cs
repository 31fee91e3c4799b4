namespace Trelm.Map;

/// <summary>
/// The materials and colours of the world map, which its scene sets. <see cref="MapShader"/> lists the properties of their shaders.
/// </summary>
public sealed class WorldResources : Component
{
    /// <summary>Material that draws the land into the height map of the ground in view.</summary>
    public Material? bakeLandHeightMat;

    /// <summary>Not used by the client. Scenes can set this material, but nothing is drawn with it.</summary>
    public Material? bakeGlobalHeightMat;

    /// <summary>Material that draws the nodes of the coast into the height map of the ground in view.</summary>
    public Material? bakeGlobalHeightNormalMat;

    public Material? oceanMaterial, riverBankMaterial;

    /// <summary>Material for the outlines of the nodes, which form the grid.</summary>
    public Material? terrainOutline;

    /// <summary>
    /// Materials that render the borders of territories to a texture. Those with "Alpha" in their name render the opacity.
    /// </summary>
    public Material? areaBorderMaterial, areaBorderAlphaMaterial, areaBorderAnimMaterial, areaBorderAnimAlphaMaterial,
        areaBorderAnimUnionMaterial, areaBorderAnimUnionAlphaMaterial, areaBorderDilatingMaterial, areaBorderGradientMaterial;

    /// <summary>Material that draws the texture with the borders over the ground.</summary>
    public Material? areaBorderPostMaterial;

    public Material? thumbnailIconMat, trenchLineMat, customCityLineMat, thumbnailProsperityLevelMat;

    /// <summary>Materials of the roads on the thumbnail, indexed by the type of the road.</summary>
    public Material?[] thumbnailAreaPathMats = [];

    /// <summary>
    /// Materials of the lines between cities, indexed by the result of <see cref="World2D.GetGlobalMapCityLineMatIndex"/>.
    /// </summary>
    public Material?[] globalMapCityLineMats = [];

    /// <summary>Colour of the borders around land that no road connects to a base of its territory.</summary>
    public Color obsoletedAreasColor = Color.Grey;

    /// <summary>Colour of the borders around land that belongs to nobody.</summary>
    public Color neutraledAreasColor = Color.White;

    /// <summary>Colours of the prosperity levels on the thumbnail, from the lowest level to the highest.</summary>
    public List<Color> ProsperityLevelColor = [];

    /// <summary>Materials of roads and tracks for maps that have none of their own.</summary>
    public BiomeBasedResources defaultBiomeBasedData = new();
}
