namespace Trelm.Engine;

/// <summary>Finds the object that a field names: the nearest one, seen from the field's own object.</summary>
sealed class ObjectScope(List<GameObject> roots, GameObject from)
{
    /// <summary>Looks below the object, then below each one above it; "." is the object itself. Paths may begin anywhere.</summary>
    public GameObject? Find(string path)
    {
        if (path == ".") return from;
        for (var at = from.Transform; at is not null; at = at.Parent)
            if (Below(at, path) is { } found) return found;
        foreach (var root in roots)
            if (Below(root.Transform, path) is { } found) return found;
        return null;
    }

    // the nearer one wins: all children before any grandchild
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
