namespace Trelm.Map;

/// <summary>A piece of river bank, for the map tools.</summary>
public sealed class RiverBank
{
    public int id;
    public List<BiomePrefab> biomePrefabs = [];
    public string bankDirs = "";
    public float rate = 1f;

    public GameObject? GetPrefabByBiome(BiomeType biome) => biomePrefabs.Find(entry => entry.biomeType == biome)?.prefab;
}
