namespace Trelm.UI;

/// <summary>Base of components with a single instance, which is created on an object of its own at its first use.</summary>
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

    public virtual void Init() { }
}
