namespace Trelm.Engine;

/// <summary>
/// Finds the objects to which the fields of a template refer by name. If several objects have the same name, the one closest to the object
/// with the field is used.
/// </summary>
sealed class ObjectScope(List<GameObject> roots, GameObject from)
{
    /// <summary>
    /// Returns an object by its name or by a path such as "Parent/Child", or null. The search begins below the object that refers to the
    /// other one, continues below its parent, and so on. The path "." means the referring object itself.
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

    /// <summary>
    /// Returns the object to which a path leads from this object or from any object below it. Searches level by level, so that a child is
    /// found before a grandchild with the same name.
    /// </summary>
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
