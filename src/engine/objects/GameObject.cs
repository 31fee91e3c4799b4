namespace Trelm.Engine;

/// <summary>
/// An object in a scene or a template. Its components determine what it does, and its <see cref="Transform"/> where it is and which
/// children it has.
/// </summary>
public sealed class GameObject : EngineObject, ISibling
{
    Component[] components = new Component[2];

    /// <summary>Number of components. The array may be longer.</summary>
    int count;

    bool activeSelf = true;
    int layer;

    /// <summary>True if the object became active or inactive, and the callbacks of its components have not run yet.</summary>
    bool hasToNotify;

    /// <summary>Makes an active object at the top level of the active scene.</summary>
    public GameObject(string name, params ReadOnlySpan<Type> components) : this(name, inScene: true)
    {
        foreach (var type in components) Add(type);
    }

    /// <summary>Makes an object with a transform, either in the active scene or, for a template, in no scene.</summary>
    internal GameObject(string name, bool inScene)
    {
        Name = name;
        Transform = new() { Object = this };
        this.components[count++] = Transform;
        if (!inScene) return;
        EnterScene();
        NotifyComponents();
    }

    public Transform Transform { get; }

    int ISibling.Index { get; set; }

    /// <summary>False for templates, whose components never run.</summary>
    public bool InScene { get; private set; }

    /// <summary>The value that was set with <see cref="SetActive"/>. An object with an inactive parent is inactive in any case.</summary>
    public bool ActiveSelf => activeSelf;

    /// <summary>True if the object and all its parents are set to active, and it is in a scene. Only then its components run.</summary>
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>
    /// True for an object that is kept when another scene replaces its own. Only used for objects at the top level of a scene.
    /// </summary>
    public bool SurvivesLoads { get; set; }

    /// <summary>The scene that has this object at its top level. Null for objects below a parent.</summary>
    internal Scene? Scene { get; set; }

    /// <summary>A number from 0 to 31. Cameras can draw some layers only, see <see cref="Layers"/>.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if (value is < 0 or >= 32) throw new ArgumentOutOfRangeException(nameof(value), value, "A layer is a number from 0 to 31.");
            layer = value;
        }
    }

    /// <summary>Any word by which the game recognises certain objects.</summary>
    public string Tag { get; set; } = "";

    public ReadOnlySpan<Component> Components => components.AsSpan(0, count);

    /// <summary>Makes a template: an object that is in no scene, and is only used to make copies of it.</summary>
    public static GameObject Template(string name) => new(name, inScene: false);

    /// <summary>
    /// Copies an object with all its children. The copy is active if the original is, and "(Clone)" is added to its name.
    /// </summary>
    public static GameObject Copy(GameObject original, Transform? parent = null, bool keepWorld = false) =>
        ObjectCopier.Copy(original, parent, keepWorld);

    /// <summary>Copies the whole object of a component and returns the same component of the copy.</summary>
    public static T Copy<T>(T original, Transform? parent = null) where T : Component =>
        ObjectCopier.Copy(original, parent);

    /// <summary>Activates or deactivates the object with all its children, and runs the callbacks of their components.</summary>
    public void SetActive(bool active)
    {
        MainThread.Check();
        if (activeSelf == active || IsDestroyed) return;
        activeSelf = active;
        RefreshActive();
    }

    /// <summary>Adds a new component, and runs its first callbacks if the object is active.</summary>
    /// <param name="setUp">Called before the first callback of the component, to set its fields.</param>
    public T Add<T>(Action<T>? setUp = null) where T : Component, new()
    {
        var component = new T();
        Attach(component);
        setUp?.Invoke(component);
        if (InScene) Lifecycle.Refresh(component);
        return component;
    }

    /// <summary>Adds a new component of this type, and runs its first callbacks if the object is active.</summary>
    public Component Add(Type type)
    {
        var component = ComponentType.Of(type).Create();
        Attach(component);
        if (InScene) Lifecycle.Refresh(component);
        return component;
    }

    /// <summary>Returns the first component that is of this type, is derived from it or implements it. Null if there is none.</summary>
    public T? Get<T>() where T : class
    {
        for (var i = 0; i < count; i++)
            if (components[i] is T found) return found;
        return null;
    }

    /// <inheritdoc cref="Get{T}"/>
    public Component? Get(Type type)
    {
        foreach (var component in Components)
            if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    /// <summary>Returns the first component whose type, or one of its base types, has this name without namespace.</summary>
    public Component? Get(string typeName)
    {
        foreach (var component in Components)
            for (var type = component.GetType(); type != typeof(EngineObject); type = type!.BaseType)
                if (type!.Name == typeName) return component;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Adds all components of this type on the object itself to the list.</summary>
    public void GetAll<T>(List<T> found) where T : class
    {
        foreach (var component in Components)
            if (component is T match) found.Add(match);
    }

    /// <summary>Returns the first component of this type on the object or its children at any depth. Null if there is none.</summary>
    public T? GetBelow<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;
        if (Get<T>() is { } own) return own;
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).Object.GetBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>
    /// Adds all components of this type on the object and its children at any depth to the list, parents before children.
    /// </summary>
    public void GetAllBelow<T>(List<T> found, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return;
        GetAll(found);
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.GetAllBelow(found, includeInactive);
    }

    /// <summary>Returns all components of this type on the object and its children at any depth, parents before children.</summary>
    public List<T> GetAllBelow<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetAllBelow(found, includeInactive);
        return found;
    }

    /// <summary>
    /// Returns the first component of this type on the object or, from the nearest to the farthest, on its parents. Null if there is none.
    /// </summary>
    public T? GetAbove<T>() where T : class
    {
        for (var current = Transform; current is not null; current = current.Parent)
            if (current.Object.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Adds a component without calling its callbacks.</summary>
    internal void Attach(Component component)
    {
        if (count == components.Length) Array.Resize(ref components, count * 2);
        component.Object = this;
        components[count++] = component;
    }

    /// <summary>Makes the array long enough for this number of components, so that adding them does not resize it again.</summary>
    internal void Reserve(int componentCount)
    {
        if (components.Length < componentCount) Array.Resize(ref components, componentCount);
    }

    /// <summary>Removes a component without calling its callbacks.</summary>
    internal void Detach(Component component)
    {
        var index = Components.IndexOf(component);
        if (index < 0) return;
        // Make a new array, because a loop over the old one may be running.
        components = [.. components.AsSpan(0, index), .. components.AsSpan(index + 1)];
        count--;
    }

    /// <summary>
    /// Adds the object to the top level of the active scene. Runs no callback: <see cref="NotifyComponents"/> has to be called afterwards.
    /// </summary>
    internal void EnterScene()
    {
        SetInScene(true);
        JoinRoots();
        MarkActive();
    }

    /// <summary>Adds the object to the top level of the active scene, if it is in a scene at all.</summary>
    internal void JoinRoots()
    {
        if (!InScene) return;
        Scene = Scenes.Active;
        Scene.Add(this);
    }

    /// <summary>Removes the object from the top level of its scene, if it is there.</summary>
    internal void LeaveRoots()
    {
        Scene?.Remove(this);
        Scene = null;
    }

    /// <summary>
    /// Called after the object got another parent. The object now belongs to a scene if its parent does, and may become active or inactive.
    /// </summary>
    internal void OnMoved(GameObject? parent)
    {
        var wasInScene = InScene;
        if (parent is not null && parent.InScene != InScene) SetInScene(parent.InScene);
        RefreshActive();
        if (wasInScene && InScene) NotifyParentChanged();
    }

    /// <summary>Runs the callback OnParentChanged of all components on the object and its children.</summary>
    void NotifyParentChanged()
    {
        for (var i = 0; i < count; i++)
            if (components[i].type.HasParentChanged) Lifecycle.Guard(components[i], static component => component.OnParentChanged());
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.NotifyParentChanged();
    }

    /// <summary>Sets <see cref="InScene"/> of the object and its children.</summary>
    void SetInScene(bool inScene)
    {
        InScene = inScene;
        foreach (var child in Transform.Children) child.Object.SetInScene(inScene);
    }

    /// <summary>Takes over everything from the original except its name, components and children.</summary>
    internal void CopySettings(GameObject source)
    {
        activeSelf = source.activeSelf;
        layer = source.layer;
        Tag = source.Tag;
    }

    /// <summary>Finds out whether the object and its children are active now, and runs the callbacks for those that changed.</summary>
    void RefreshActive()
    {
        MarkActive();
        NotifyComponents();
    }

    /// <summary>
    /// Updates <see cref="ActiveInHierarchy"/> of the object and its children. The callbacks run later, in <see cref="NotifyComponents"/>,
    /// so that they find all objects up to date.
    /// </summary>
    void MarkActive()
    {
        var isParentActive = Transform.Parent is not { } parent || parent.Object.ActiveInHierarchy;
        var isActive = InScene && activeSelf && isParentActive;
        if (isActive == ActiveInHierarchy) return;
        ActiveInHierarchy = isActive;
        hasToNotify = true;
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.MarkActive();
    }

    /// <summary>
    /// Runs the callbacks of this object and its children after MarkActive has changed them. A callback may change objects again and so
    /// call this method. Therefore each object is marked as done before its callbacks run, and no callback runs twice for the same change.
    /// </summary>
    internal void NotifyComponents()
    {
        if (!hasToNotify) return;
        hasToNotify = false;
        foreach (var component in Components)
        {
            if (!ActiveInHierarchy) component.StopRoutines();
            Lifecycle.Refresh(component);
        }
        VisitChildren(static child => child.NotifyComponents());
    }

    /// <summary>
    /// Calls an action for each child, and begins again at the first child when the action has added, moved or removed one. So a second
    /// call for the same child must do nothing.
    /// </summary>
    void VisitChildren(Action<GameObject> visit)
    {
        for (var i = 0; i < Transform.ChildCount;)
        {
            var changesBefore = Transform.ChildChanges;
            visit(Transform.Child(i).Object);
            var hasChanged = Transform.ChildChanges != changesBefore;
            i = hasChanged ? 0 : i + 1;
        }
    }

    internal override void DestroySelf()
    {
        DestroyTree();
        Transform.Detach();
    }

    /// <summary>Destroys the object with all its children and components.</summary>
    void DestroyTree()
    {
        if (IsDestroyed) return;
        // Deactivate all objects of the tree before the first one is destroyed.
        activeSelf = false;
        RefreshActive();
        VisitChildren(static child => child.DestroyTree());
        foreach (var component in Components) Lifecycle.Destroy(component);
        // A callback may have activated the object again, or moved it to the top level of the scene, so undo both.
        ActiveInHierarchy = false;
        LeaveRoots();
        MarkDestroyed();
    }
}
