namespace Trelm.Foundation;

/// <summary>Base of components that exist only once in the program. Their object is kept when scenes are loaded.</summary>
/// <remarks>
/// Overrides of <see cref="OnCreated"/>, <see cref="OnDestroyed"/> and <see cref="OnAppQuit"/> have to call the base method.
/// </remarks>
public abstract class MonoSingletonT<T> : Component where T : MonoSingletonT<T>, new()
{
    static T? _instance;

    /// <summary>The component that becomes the instance when it is needed. Components register here when they are created.</summary>
    static T? _registered;

    static MonoSingletonT() => App.RunEnded += static () =>
    {
        if (_instance != null) DestroyNow(_instance.Object);
        _instance = null;
        _registered = null;
        applicationQuit = false;
    };

    /// <summary>
    /// True after the component was destroyed or the program has quit. From then on, no new component is created, but one that a scene
    /// contains is still used.
    /// </summary>
    [Exposed] public static bool applicationQuit;

    /// <summary>
    /// The component. It is taken from the loaded scenes, or created if they have none. After its end this is null, and never a destroyed
    /// object.
    /// </summary>
    [Exposed]
    public static T? Instance
    {
        get
        {
            if (Existing is null && !applicationQuit) MakeInstance();
            return _instance;
        }
    }

    /// <summary>The component if it exists, else null. Reading this property does not create it.</summary>
    public static T? Existing
    {
        get
        {
            if (_instance != null) return _instance;
            // Search the scenes only after the registered component was destroyed. A destroyed object equals null with the operator ==, but
            // "is null" is false for it. If the search finds nothing, _registered is really null, so the next call does not search again.
            var isRegisteredDestroyed = _registered is not null && _registered == null;
            if (isRegisteredDestroyed) _registered = Scenes.Find<T>();
            _instance = _registered;
            if (_instance is { Transform.Parent: null }) _instance.Object.SurvivesLoads = true;
            return _instance;
        }
    }

    /// <summary>Takes the component from the loaded scenes or creates it, even if an earlier one was destroyed.</summary>
    [Exposed]
    public static void Create()
    {
        if (Existing is null) MakeInstance();
    }

    /// <summary>
    /// Destroys the component with its object. From now on, <see cref="Instance"/> creates no new one, but <see cref="Create"/> does.
    /// </summary>
    [Exposed]
    public static void Destroy()
    {
        if (_instance != null)
        {
            // The object exists until the end of the frame. Deactivate it, so that nobody finds it in the meantime.
            _instance.Object.SetActive(false);
            Destroy(_instance.Object);
            // If the scenes contain another component of this type, Instance returns that one from now on.
            _registered = Scenes.Find<T>();
            // Otherwise, Instance returns null. Without this flag, it would create a new component.
            applicationQuit = true;
        }
        _instance = null;
    }

    /// <summary>Called after this class has created the component, but not for a component from a scene.</summary>
    [Exposed] public virtual void OnCreate() { }

    /// <summary>Runs the code that normally runs when the component is destroyed.</summary>
    [Exposed] public void OnDestroy() => OnDestroyed();

    /// <summary>Creates the component on a new object that is kept when scenes are loaded.</summary>
    static void MakeInstance()
    {
        _instance = MiscUtil.FindOrCreatGameObject(null, $"[{typeof(T).Name}-ST]", typeof(T)).Get<T>();
        _instance!.Object.SurvivesLoads = true;
        _instance.OnCreate();
    }

    /// <summary>Registers the component if it is the first one. Destroys it if another component is already the instance.</summary>
    protected override void OnCreated()
    {
        if (_registered == null) _registered = (T)this;
        if (_instance == null || _instance == this) return;
        // The scene from which the first component came was loaded again. Keep the first component and destroy this copy.
        var isWholeObjectCopied = Transform.Parent is null && Name == _instance.Name;
        Destroy(isWholeObjectCopied ? Object : this);
    }

    /// <summary>Notes that the instance has ended. Ignores other components, as long as the instance exists.</summary>
    protected override void OnDestroyed()
    {
        if (_instance != null && _instance != this) return;
        // With this flag, Instance does not create a new component in place of the destroyed one.
        applicationQuit = true;
        _instance = null;
    }

    protected override void OnAppQuit() => applicationQuit = true;
}
