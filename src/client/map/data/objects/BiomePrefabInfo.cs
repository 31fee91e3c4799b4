namespace Trelm.Map;

/// <summary>A template by its number.</summary>
public sealed class BiomePrefabInfo
{
    public int ID;
    public GameObject? prefab;
}
