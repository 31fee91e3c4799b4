namespace Trelm.Foundation;

/// <summary>Base of components that exist once in the process, on an object that survives scene loads.</summary>
/// <remarks>Who overrides <see cref="OnCreated"/>, <see cref="OnDestroyed"/> or <see cref="OnAppQuit"/> calls the base version too.</remarks>
public abstract class MonoSingletonT<T> : Component where T : MonoSingletonT<T>, new()
{
    static T? _instance, _placed;

    static MonoSingletonT() => App.RunEnded += static () =>
    {
        if (_instance != null) DestroyNow(_instance.Object);
        (_instance, _placed, applicationQuit) = (null, null, false);
    };

    /// <summary>Set once the component is gone or the program ends: no other is made then, though one placed in a scene is still taken.</summary>
    [Exposed] public static bool applicationQuit;

    /// <summary>The component from the loaded scenes, or else a new one; null (never a destroyed one) after its end.</summary>
    [Exposed]
    public static T? Instance
    {
        get
        {
            if (Existing is null && !applicationQuit) MakeInstance();
            return _instance;
        }
    }

    /// <summary>The component as far as there is one: asking makes none.</summary>
    public static T? Existing
    {
        get
        {
            if (_instance != null) return _instance;
            // they note themselves when they come to life: only after the end of one is another looked for, and once
            if (_placed is not null && _placed == null) _placed = Scenes.Find<T>();
            _instance = _placed;
            if (_instance is { Transform.Parent: null }) _instance.Object.SurvivesLoads = true;
            return _instance;
        }
    }

    /// <summary>Takes the component from the loaded scenes or makes one, also after an earlier one has ended.</summary>
    [Exposed]
    public static void Create()
    {
        if (Existing is null) MakeInstance();
    }

    [Exposed]
    public static void Destroy()
    {
        if (_instance != null)
        {
            // it goes at the end of the frame, but nobody finds it any more
            _instance.Object.SetActive(false);
            Destroy(_instance.Object);
            _placed = Scenes.Find<T>();
            applicationQuit = true;
        }
        _instance = null;
    }

    /// <summary>Set-up of an instance that was made here; one placed in a scene does not get it.</summary>
    [Exposed] public virtual void OnCreate() { }

    /// <summary>What also happens when it is destroyed.</summary>
    [Exposed] public void OnDestroy() => OnDestroyed();

    static void MakeInstance()
    {
        _instance = MiscUtil.FindOrCreatGameObject(null, $"[{typeof(T).Name}-ST]", typeof(T)).Get<T>();
        _instance!.Object.SurvivesLoads = true;
        _instance.OnCreate();
    }

    protected override void OnCreated()
    {
        if (_placed == null) _placed = (T)this;
        if (_instance == null || _instance == this) return;
        // The scene that once brought the instance was loaded again: the survivor stays, its twin goes.
        Destroy(Transform.Parent is null && Name == _instance.Name ? Object : this);
    }

    protected override void OnDestroyed()
    {
        if (_instance != null && _instance != this) return;
        applicationQuit = true;
        _instance = null;
    }

    protected override void OnAppQuit() => applicationQuit = true;
}
