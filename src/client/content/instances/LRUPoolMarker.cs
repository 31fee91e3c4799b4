using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Component of an instance that comes from a pool that many templates share. Stores the data that this pool needs.</summary>
public sealed class LRUPoolMarker : IPoolMarker
{
    public GameObject? prefab { get; set; }

    /// <summary>Effect category in which the instance counts, or 0 for none.</summary>
    public int categoryId { get; set; }

    /// <summary>Node of this instance in the list of unused instances.</summary>
    public ListT<LRUPoolMarker>.Node? node { get; set; }

    public override GameObject? GetPrefab() => prefab;
    public override int GetCategoryId() => categoryId;
}
