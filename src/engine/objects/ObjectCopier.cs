namespace Trelm.Engine;

/// <summary>
/// Copies trees of objects. This takes two steps: first all objects and components are made, then their fields are copied. So a reference
/// to an object of the same tree can be replaced by a reference to the copy of that object.
/// </summary>
static class ObjectCopier
{
    const string NoOriginal = "There is nothing to copy: the original is missing or destroyed.";

    public static GameObject Copy(GameObject original, Transform? parent, bool keepWorld)
    {
        if (original == null) throw new ArgumentNullException(nameof(original), NoOriginal);
        var result = CopyTree(original);
        result.Name = original.Name + "(Clone)";
        AddToParent(result, parent, keepWorld);
        return result;
    }

    public static T Copy<T>(T original, Transform? parent) where T : Component
    {
        if (original == null) throw new ArgumentNullException(nameof(original), NoOriginal);
        var index = original.Object.Components.IndexOf(original);
        return (T)Copy(original.Object, parent, keepWorld: false).Components[index];
    }

    /// <summary>Copies all objects of a scene asset into the active scene. References between them lead to the copies.</summary>
    public static void CopyScene(SceneAsset asset)
    {
        var copies = new List<GameObject>();
        foreach (var root in asset.Roots) copies.Add(MakeObjects(root));
        foreach (var root in asset.Roots) CopyFields(root);
        foreach (var root in asset.Roots) ClearCopyReferences(root);
        foreach (var copy in copies) copy.EnterScene();
        foreach (var copy in copies) copy.NotifyComponents();
    }

    /// <summary>Copies an object as a template outside of every scene. The copy keeps the name.</summary>
    public static GameObject CopyTree(GameObject original)
    {
        var result = MakeObjects(original);
        CopyFields(original);
        ClearCopyReferences(original);
        return result;
    }

    /// <summary>Makes the copies of an object, its components and its children, without the fields of the components.</summary>
    static GameObject MakeObjects(GameObject original)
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
            var copy = component.type.Create();
            component.copy = copy;
            result.Attach(copy);
        }
        foreach (var child in original.Transform.Children)
        {
            var childCopy = MakeObjects(child.Object);
            result.Transform.Adopt(childCopy.Transform);
        }
        return result;
    }

    static void CopyFields(GameObject original)
    {
        foreach (var component in original.Components[1..])
        {
            var copy = (Component)component.copy!;
            (component as ISerialised)?.BeforeCopy();
            component.type.CopyFields(component, copy);
            (copy as ISerialised)?.AfterCopy();
            copy.Enabled = component.Enabled;
        }
        foreach (var child in original.Transform.Children) CopyFields(child.Object);
    }

    /// <summary>Removes the references from the original objects to their copies.</summary>
    static void ClearCopyReferences(GameObject original)
    {
        original.copy = null;
        foreach (var component in original.Components) component.copy = null;
        foreach (var child in original.Transform.Children) ClearCopyReferences(child.Object);
    }

    /// <summary>Puts a copy below its parent, or into the active scene if it has none.</summary>
    static void AddToParent(GameObject copy, Transform? parent, bool keepWorld)
    {
        if (parent != null)
        {
            copy.Transform.SetParent(parent, keepWorld);
            return;
        }
        copy.EnterScene();
        copy.NotifyComponents();
    }
}
