namespace Trelm.Map;

/// <summary>Template objects by their ids. Files store them as two lists, one with the ids and one with the entries.</summary>
public sealed class BiomePrefabInfoList
{
    readonly Dictionary<int, BiomePrefabInfo> prefabs = [];

    public List<int> keys = [];
    public List<BiomePrefabInfo> values = [];

    public GameObject? GetPrefab(int id) => prefabs.GetValueOrDefault(id)?.prefab;
    public void Clear() => prefabs.Clear();

    public void OnBeforeSerialize()
    {
        keys = [.. prefabs.Keys];
        values = [.. prefabs.Values];
    }

    public void OnAfterSerialze()
    {
        for (var i = 0; i < keys.Count; i++) prefabs.Add(keys[i], values[i]);
    }
}
