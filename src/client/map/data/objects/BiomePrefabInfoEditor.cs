namespace Trelm.Map;

/// <summary>An object in the map editor that has a different template for each kind of ground.</summary>
public sealed class BiomePrefabInfoEditor
{
    public int ID;
    public string name = "";
    public List<BiomePrefab> biomePrefabs = [];

    public GameObject? GetPrefabByBiome(BiomeType biome) => biomePrefabs.Find(entry => entry.biomeType == biome)?.prefab;
}
