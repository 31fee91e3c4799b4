namespace Trelm.Foundation;

/// <summary>Base of services that exist once in the process: made on first use, for the main thread.</summary>
public abstract class SingletonT<T> : IDisposable where T : SingletonT<T>, new()
{
    static T? _instance;

    static SingletonT() => App.RunEnded += Destroy;

    [Exposed]
    public static T Instance
    {
        get
        {
            Create();
            return _instance!;
        }
    }

    /// <summary>Whether the instance has been made; asking does not make it.</summary>
    public static bool Exists => _instance is not null;

    public static void Create()
    {
        if (_instance is not null) return;
        // stored first, so that its set-up may ask for the instance itself
        _instance = new();
        _instance.OnCreate();
    }

    /// <summary>Ends the instance; the next use makes another.</summary>
    public static void Destroy()
    {
        if (_instance is { } instance)
        {
            instance.OnDestroy();
            instance.Dispose();
        }
        _instance = null;
    }

    public virtual void OnCreate() { }
    public virtual void OnDestroy() { }
    public virtual void Dispose() { }
}
