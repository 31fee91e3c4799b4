namespace Trelm.Engine;

/// <summary>A loaded scene: the objects at its top, in order.</summary>
public sealed class Scene(string name)
{
    readonly List<GameObject> roots = [];

    public string Name { get; } = name;
    public IReadOnlyList<GameObject> Roots => roots;

    internal void Add(GameObject root) => roots.Add(root);

    // most objects that leave are among the newest
    internal void Remove(GameObject root)
    {
        var index = roots.LastIndexOf(root);
        if (index >= 0) roots.RemoveAt(index);
    }
}
