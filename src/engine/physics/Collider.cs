namespace Trelm.Engine;

/// <summary>A shape on an object, which rays can hit. A sphere can also be a trigger, which reports overlaps with other triggers.</summary>
public abstract class Collider : Component
{
    /// <summary>All active colliders that rays can hit.</summary>
    internal static readonly List<Collider> All = [];

    /// <summary>Index of this collider in <see cref="All"/>, or -1 when it is not in the list.</summary>
    int index = -1;

    /// <summary>
    /// Returns true when the ray hits the shape. The distance is where the ray enters, in world units, or 0 when it starts inside.
    /// </summary>
    internal abstract bool Hit(in Ray ray, out float distance);

    protected internal override void OnEnabled() => AddToAll();
    protected internal override void OnDisabled() => RemoveFromAll();

    /// <summary>Makes this collider visible to rays.</summary>
    internal void AddToAll()
    {
        index = All.Count;
        All.Add(this);
    }

    /// <summary>Makes this collider invisible to rays.</summary>
    internal void RemoveFromAll()
    {
        // Move the last collider to the free place, so that no others have to be moved.
        var last = All[^1];
        All[index] = last;
        last.index = index;
        All.RemoveAt(All.Count - 1);
        index = -1;
    }
}
