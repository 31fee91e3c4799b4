namespace Trelm.Map;

/// <summary>A template object and its id.</summary>
public sealed class BiomePrefabInfo
{
    public int ID;
    public GameObject? prefab;
}
