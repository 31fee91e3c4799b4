namespace Trelm.Engine;

/// <summary>
/// Finds the object that a field of a template mentions by name. If several have this name, the nearest one is used, seen from the object
/// that has the field.
/// </summary>
sealed class ObjectScope(List<GameObject> roots, GameObject from)
{
    /// <summary>
    /// Searches the children of the object at any depth, then those of its parent and so on. A path may begin at any object, and "." is the
    /// object itself.
    /// </summary>
    public GameObject? Find(string path)
    {
        if (path == ".") return from;
        for (var at = from.Transform; at is not null; at = at.Parent)
            if (Below(at, path) is { } found) return found;
        foreach (var root in roots)
            if (Below(root.Transform, path) is { } found) return found;
        return null;
    }

    // Search level by level, so that a child is found before a grandchild of the same name.
    static GameObject? Below(Transform top, string path)
    {
        var slash = path.IndexOf('/');
        if (path.AsSpan(0, slash < 0 ? path.Length : slash).SequenceEqual(top.Object.Name))
        {
            if (slash < 0) return top.Object;
            if (top.Find(path.AsSpan(slash + 1)) is { } below) return below.Object;
        }
        var queue = new Queue<Transform>([top]);
        while (queue.TryDequeue(out var at))
        {
            if (at.Find(path) is { } found) return found.Object;
            foreach (var child in at.Children) queue.Enqueue(child);
        }
        return null;
    }
}
