namespace Trelm.Map;

/// <summary>A template object for one kind of ground.</summary>
public sealed class BiomePrefab(BiomeType biomeType, GameObject? prefab)
{
    public BiomeType biomeType = biomeType;
    public GameObject? prefab = prefab;
}
