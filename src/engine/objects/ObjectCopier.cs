namespace Trelm.Engine;

/// <summary>
/// Copies trees of objects. This takes two steps: first all objects and components are made, then their fields are copied. So a reference
/// to an object of the same tree can be replaced by a reference to the copy of that object.
/// </summary>
static class ObjectCopier
{
    public static GameObject Copy(GameObject original, Transform? parent, bool keepWorld)
    {
        if (original == null) throw new ArgumentNullException(nameof(original), "There is nothing to copy: the original is missing or destroyed.");
        var result = CopyTree(original);
        result.Name = original.Name + "(Clone)";
        Place(result, parent, keepWorld);
        return result;
    }

    public static T Copy<T>(T original, Transform? parent) where T : Component
    {
        if (original == null) throw new ArgumentNullException(nameof(original), "There is nothing to copy: the original is missing or destroyed.");
        var index = original.Object.Components.IndexOf(original);
        return (T)Copy(original.Object, parent, keepWorld: false).Components[index];
    }

    /// <summary>Copies all objects of a scene asset into the active scene. References between them lead to the copies.</summary>
    public static void CopyScene(SceneAsset asset)
    {
        var copies = new List<GameObject>();
        foreach (var root in asset.Roots) copies.Add(Create(root));
        foreach (var root in asset.Roots) CopyFields(root);
        foreach (var root in asset.Roots) Forget(root);
        foreach (var copy in copies) copy.Enter();
        foreach (var copy in copies) copy.Settle();
    }

    /// <summary>Copies an object as a template outside of every scene. The copy keeps the name.</summary>
    public static GameObject CopyTree(GameObject original)
    {
        var result = Create(original);
        CopyFields(original);
        Forget(original);
        return result;
    }

    static GameObject Create(GameObject original)
    {
        var result = new GameObject(original.Name, inScene: false);
        original.copy = result;
        original.Transform.copy = result.Transform;
        result.CopySettings(original);
        result.Transform.CopyPlace(original.Transform);
        var components = original.Components;
        result.Reserve(components.Length);
        foreach (var component in components[1..])
        {
            var twin = component.type.Create();
            component.copy = twin;
            result.Attach(twin);
        }
        foreach (var child in original.Transform.Children) result.Transform.Adopt(Create(child.Object).Transform);
        return result;
    }

    static void CopyFields(GameObject original)
    {
        foreach (var component in original.Components[1..])
        {
            var twin = (Component)component.copy!;
            (component as ISerialised)?.BeforeCopy();
            component.type.CopyFields(component, twin);
            (twin as ISerialised)?.AfterCopy();
            twin.Enabled = component.Enabled;
        }
        foreach (var child in original.Transform.Children) CopyFields(child.Object);
    }

    static void Forget(GameObject original)
    {
        original.copy = null;
        foreach (var component in original.Components) component.copy = null;
        foreach (var child in original.Transform.Children) Forget(child.Object);
    }

    static void Place(GameObject copy, Transform? parent, bool keepWorld)
    {
        if (parent != null)
        {
            copy.Transform.SetParent(parent, keepWorld);
            return;
        }
        copy.Enter();
        copy.Settle();
    }
}
