namespace Trelm.Map;

/// <summary>A thing of the map tools that looks different on each kind of ground.</summary>
public sealed class BiomePrefabInfoEditor
{
    public int ID;
    public string name = "";
    public List<BiomePrefab> biomePrefabs = [];

    public GameObject? GetPrefabByBiome(BiomeType biome) => biomePrefabs.Find(entry => entry.biomeType == biome)?.prefab;
}
