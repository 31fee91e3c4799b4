using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Marks an instance from a pool that many templates share.</summary>
public sealed class LRUPoolMarker : IPoolMarker
{
    public GameObject? prefab { get; set; }

    /// <summary>The effect category in which the instance counts, 0 for none.</summary>
    public int categoryId { get; set; }

    /// <summary>Its place among the free instances.</summary>
    public ListT<LRUPoolMarker>.Node? node { get; set; }

    public override GameObject? GetPrefab() => prefab;
    public override int GetCategoryId() => categoryId;
}
