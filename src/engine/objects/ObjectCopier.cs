namespace Trelm.Engine;

/// <summary>
/// Copies trees of objects in two steps: first it makes all new objects and components, then it copies their fields. Therefore a field that
/// refers to an object of the tree can refer to the copy of that object in the new tree.
/// </summary>
static class ObjectCopier
{
    const string NoOriginal = "There is nothing to copy: the original is missing or destroyed.";

    /// <summary>Copies an object with all its children, and adds the copy to a parent or to the active scene.</summary>
    public static GameObject Copy(GameObject original, Transform? parent, bool keepWorld)
    {
        if (original == null) throw new ArgumentNullException(nameof(original), NoOriginal);
        var result = CopyTree(original);
        result.Name = original.Name + "(Clone)";
        AddToParent(result, parent, keepWorld);
        return result;
    }

    /// <summary>Copies the whole object of a component and returns the copy of this component.</summary>
    public static T Copy<T>(T original, Transform? parent) where T : Component
    {
        if (original == null) throw new ArgumentNullException(nameof(original), NoOriginal);
        // The copy has its components in the same order as the original, so the index is the same.
        var index = original.Object.Components.IndexOf(original);
        return (T)Copy(original.Object, parent, keepWorld: false).Components[index];
    }

    /// <summary>
    /// Copies all objects of a scene asset into the active scene. References between them become references between the copies.
    /// </summary>
    public static void CopyScene(SceneAsset asset)
    {
        var copies = new List<GameObject>();
        foreach (var root in asset.Roots) copies.Add(MakeObjects(root));
        foreach (var root in asset.Roots) CopyFields(root);
        foreach (var root in asset.Roots) ClearCopyReferences(root);
        // Add all objects to the scene before the first callback runs, so that the callbacks find every object.
        foreach (var copy in copies) copy.EnterScene();
        foreach (var copy in copies) copy.NotifyComponents();
    }

    /// <summary>Copies an object with its children. The copy has the same name and is in no scene, like a template.</summary>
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
        // The first component is the transform, which was made together with the object.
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

    /// <summary>Copies the fields of all components to the copies that MakeObjects has made.</summary>
    static void CopyFields(GameObject original)
    {
        // The first component is the transform, which MakeObjects has already copied.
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

    /// <summary>
    /// Clears the references from the original objects to their copies, which are only needed while the fields are copied.
    /// </summary>
    static void ClearCopyReferences(GameObject original)
    {
        original.copy = null;
        foreach (var component in original.Components) component.copy = null;
        foreach (var child in original.Transform.Children) ClearCopyReferences(child.Object);
    }

    /// <summary>
    /// Adds a copy to its parent, or to the active scene if there is no parent. This runs the first callbacks of its components.
    /// </summary>
    static void AddToParent(GameObject copy, Transform? parent, bool keepWorld)
    {
        if (parent != null)
        {
            // This also runs the first callbacks of the copy's components.
            copy.Transform.SetParent(parent, keepWorld);
            return;
        }
        copy.EnterScene();
        copy.NotifyComponents();
    }
}
