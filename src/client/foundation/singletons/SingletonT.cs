namespace Trelm.Foundation;

/// <summary>Base of services that exist only once in the program. They are created on first use, and belong to the main thread.</summary>
public abstract class SingletonT<T> : IDisposable where T : SingletonT<T>, new()
{
    static T? _instance;

    static SingletonT() => App.RunEnded += Destroy;

    /// <summary>The service. It is created when it does not exist.</summary>
    [Exposed]
    public static T Instance
    {
        get
        {
            Create();
            return _instance!;
        }
    }

    /// <summary>True when the service exists. Reading this property does not create it.</summary>
    public static bool Exists => _instance is not null;

    public static void Create()
    {
        if (_instance is not null) return;
        // Set the field before calling OnCreate, because that method may use the instance.
        _instance = new();
        _instance.OnCreate();
    }

    /// <summary>Destroys the service. The next use creates a new one.</summary>
    public static void Destroy()
    {
        if (_instance is { } instance)
        {
            instance.OnDestroy();
            instance.Dispose();
        }
        _instance = null;
    }

    /// <summary>Called after the service was created. It can already use <see cref="Instance"/>.</summary>
    public virtual void OnCreate() { }
    public virtual void OnDestroy() { }
    public virtual void Dispose() { }
}
