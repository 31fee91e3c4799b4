namespace Trelm.UI;

/// <summary>
/// Base class of components with a single instance. It is created when it is first used, on an object of its own that survives scene
/// changes.
/// </summary>
public abstract class SimpleSingleton<T> : Component where T : SimpleSingleton<T>, new()
{
    static T? s_instance;

    public static T Instance
    {
        get
        {
            if (s_instance != null) return s_instance;
            s_instance = new GameObject(typeof(T).Name) { SurvivesLoads = true }.Add<T>();
            s_instance.Init();
            return s_instance;
        }
    }

    /// <summary>Returns true when there is no instance.</summary>
    public static bool Check() => Scenes.Find<T>() == null;

    /// <summary>Called once, right after the instance was created.</summary>
    public virtual void Init() { }
}
