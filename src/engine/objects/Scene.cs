namespace Trelm.Engine;

/// <summary>A loaded scene, with the objects at its top level.</summary>
public sealed class Scene(string name)
{
    readonly Siblings<GameObject> roots = new();

    public string Name { get; } = name;
    public IReadOnlyList<GameObject> Roots => roots;

    internal void Add(GameObject root) => roots.Add(root);
    internal void Remove(GameObject root) => roots.Remove(root);
}
