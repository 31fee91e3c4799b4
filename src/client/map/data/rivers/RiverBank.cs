namespace Trelm.Map;

/// <summary>A piece of river bank that the map editor can place, with a template for each kind of ground.</summary>
public sealed class RiverBank
{
    public int id;
    public List<BiomePrefab> biomePrefabs = [];

    /// <summary>Directions in which the bank continues from this piece, in a format that only the map editor knows.</summary>
    public string bankDirs = "";

    /// <summary>How likely the map editor chooses this piece. Only the map editor uses this value.</summary>
    public float rate = 1f;

    public GameObject? GetPrefabByBiome(BiomeType biome) => biomePrefabs.Find(entry => entry.biomeType == biome)?.prefab;
}
