namespace Trelm.Engine;

/// <summary>A thing of the scene, or of a template outside every scene: a name, a place, components and children.</summary>
public sealed class GameObject : EngineObject, ISibling
{
    Component[] components = new Component[2];
    int count;
    bool activeSelf = true;
    int layer;
    bool unsettled;

    /// <summary>Makes an active object at the top of the running scene.</summary>
    public GameObject(string name, params ReadOnlySpan<Type> components) : this(name, inScene: true)
    {
        foreach (var type in components) Add(type);
    }

    internal GameObject(string name, bool inScene)
    {
        Name = name;
        Transform = new() { Object = this };
        this.components[count++] = Transform;
        if (!inScene) return;
        Enter();
        Settle();
    }

    public Transform Transform { get; }

    int ISibling.Place { get; set; }

    /// <summary>False for templates: nothing in them ever runs.</summary>
    public bool InScene { get; private set; }

    /// <summary>Its own switch; the parents' count too.</summary>
    public bool ActiveSelf => activeSelf;

    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Stays when another scene is loaded; counts for objects at the top.</summary>
    public bool SurvivesLoads { get; set; }

    internal Scene? Scene { get; set; }

    public int Layer
    {
        get => layer;
        set => layer = value is >= 0 and < 32 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "A layer is a number from 0 to 31.");
    }

    /// <summary>A word that tells what kind of thing it is.</summary>
    public string Tag { get; set; } = "";

    public ReadOnlySpan<Component> Components => components.AsSpan(0, count);

    /// <summary>Makes an object outside every scene, to be copied.</summary>
    public static GameObject Template(string name) => new(name, inScene: false);

    /// <summary>Copies the object with all below it; the copy is as active as the original and named after it with "(Clone)".</summary>
    public static GameObject Copy(GameObject original, Transform? parent = null, bool keepWorld = false) =>
        ObjectCopier.Copy(original, parent, keepWorld);

    /// <summary>Copies a component's whole object and gives the copy's component.</summary>
    public static T Copy<T>(T original, Transform? parent = null) where T : Component =>
        ObjectCopier.Copy(original, parent);

    public void SetActive(bool active)
    {
        MainThread.Check();
        if (activeSelf == active || IsDestroyed) return;
        activeSelf = active;
        RefreshActive();
    }

    /// <param name="setUp">Runs before the component's first callback.</param>
    public T Add<T>(Action<T>? setUp = null) where T : Component, new()
    {
        var component = new T();
        Attach(component);
        setUp?.Invoke(component);
        if (InScene) Lifecycle.Refresh(component);
        return component;
    }

    public Component Add(Type type)
    {
        var component = ComponentType.Of(type).Create();
        Attach(component);
        if (InScene) Lifecycle.Refresh(component);
        return component;
    }

    /// <summary>The first component of this kind, derived kinds and interfaces included.</summary>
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

    /// <summary>The first component whose type, or a base of it, has this bare name.</summary>
    public Component? Get(string typeName)
    {
        foreach (var component in Components)
            for (var type = component.GetType(); type != typeof(EngineObject); type = type!.BaseType)
                if (type!.Name == typeName) return component;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    public void GetAll<T>(List<T> found) where T : class
    {
        foreach (var component in Components)
            if (component is T match) found.Add(match);
    }

    /// <summary>The first of this kind on the object or below it.</summary>
    public T? GetBelow<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;
        if (Get<T>() is { } own) return own;
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).Object.GetBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>All of this kind on the object and below it, parents before children.</summary>
    public void GetAllBelow<T>(List<T> found, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return;
        GetAll(found);
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.GetAllBelow(found, includeInactive);
    }

    public List<T> GetAllBelow<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetAllBelow(found, includeInactive);
        return found;
    }

    /// <summary>The nearest of this kind on the object or above it.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if (at.Object.Get<T>() is { } found) return found;
        return null;
    }

    internal void Attach(Component component)
    {
        if (count == components.Length) Array.Resize(ref components, count * 2);
        component.Object = this;
        components[count++] = component;
    }

    internal void Reserve(int size)
    {
        if (components.Length < size) Array.Resize(ref components, size);
    }

    internal void Forget(Component component)
    {
        var index = Components.IndexOf(component);
        if (index < 0) return;
        // in a new array: somebody may be walking over the old one
        components = [.. components.AsSpan(0, index), .. components.AsSpan(index + 1)];
        count--;
    }

    /// <summary>Joins the running scene as one of the objects at its top; nothing runs before it is settled.</summary>
    internal void Enter()
    {
        SetInScene(true);
        JoinRoots();
        MarkActive();
    }

    internal void JoinRoots()
    {
        if (InScene) (Scene = Scenes.Active).Add(this);
    }

    internal void LeaveRoots()
    {
        Scene?.Remove(this);
        Scene = null;
    }

    /// <summary>After a change of parent: enters or leaves the scene with it, and follows its activity.</summary>
    internal void OnMoved(GameObject? parent)
    {
        var wasInScene = InScene;
        if (parent is not null && parent.InScene != InScene) SetInScene(parent.InScene);
        RefreshActive();
        if (wasInScene && InScene) TellParentChanged();
    }

    void TellParentChanged()
    {
        for (var i = 0; i < count; i++)
            if (components[i].type.HasParentChanged) Lifecycle.Guard(components[i], static component => component.OnParentChanged());
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.TellParentChanged();
    }

    void SetInScene(bool inScene)
    {
        InScene = inScene;
        foreach (var child in Transform.Children) child.Object.SetInScene(inScene);
    }

    internal void CopySettings(GameObject source)
    {
        activeSelf = source.activeSelf;
        layer = source.layer;
        Tag = source.Tag;
    }

    void RefreshActive()
    {
        MarkActive();
        Settle();
    }

    /// <summary>Works out what is active, before any callback looks around.</summary>
    void MarkActive()
    {
        var active = InScene && activeSelf && (Transform.Parent is not { } parent || parent.Object.ActiveInHierarchy);
        if (active == ActiveInHierarchy) return;
        ActiveInHierarchy = active;
        unsettled = true;
        for (var i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Object.MarkActive();
    }

    /// <summary>Tells the components what was marked. A callback may switch objects again: whoever is told first is not told twice.</summary>
    internal void Settle()
    {
        if (!unsettled) return;
        unsettled = false;
        foreach (var component in Components)
        {
            if (!ActiveInHierarchy) component.StopRoutines();
            Lifecycle.Refresh(component);
        }
        VisitChildren(static child => child.Settle());
    }

    /// <summary>Begins anew whenever a callback has moved or destroyed any of them: a second visit must do nothing.</summary>
    void VisitChildren(Action<GameObject> visit)
    {
        for (var i = 0; i < Transform.ChildCount;)
        {
            var before = Transform.ChildChanges;
            visit(Transform.Child(i).Object);
            i = Transform.ChildChanges == before ? i + 1 : 0;
        }
    }

    internal override void DestroySelf()
    {
        DestroyTree();
        Transform.Detach();
    }

    void DestroyTree()
    {
        if (IsDestroyed) return;
        // the whole tree goes silent before the first piece of it is gone
        activeSelf = false;
        RefreshActive();
        VisitChildren(static child => child.DestroyTree());
        foreach (var component in Components) Lifecycle.Destroy(component);
        // a callback may have switched it on once more, or moved it to the top
        ActiveInHierarchy = false;
        LeaveRoots();
        MarkDestroyed();
    }
}
