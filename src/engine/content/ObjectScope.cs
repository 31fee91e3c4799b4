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
        for (var start = from.Transform; start is not null; start = start.Parent)
            if (FindBelow(start, path) is { } found) return found;
        foreach (var root in roots)
            if (FindBelow(root.Transform, path) is { } found) return found;
        return null;
    }

    // Search level by level, so that a child is found before a grandchild of the same name.
    static GameObject? FindBelow(Transform top, string path)
    {
        // The path may begin with the name of the top object itself.
        var slash = path.IndexOf('/');
        var firstName = path.AsSpan(0, slash < 0 ? path.Length : slash);
        if (firstName.SequenceEqual(top.Object.Name))
        {
            if (slash < 0) return top.Object;
            if (top.Find(path.AsSpan(slash + 1)) is { } below) return below.Object;
        }
        var queue = new Queue<Transform>([top]);
        while (queue.TryDequeue(out var parent))
        {
            if (parent.Find(path) is { } found) return found.Object;
            foreach (var child in parent.Children) queue.Enqueue(child);
        }
        return null;
    }
}
