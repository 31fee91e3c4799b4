namespace Trelm.UI.Kivu;

/// <summary>
/// Ticks all groups of UI components, in the order in which they were first used. Ticking a component means calling its Tick or LateTick
/// once per frame.
/// </summary>
public sealed class KivuUpdateMgr : Component
{
    static readonly List<UpdateGroup> groups = new(128);
    static KivuUpdateMgr? _instance;

    static KivuUpdateMgr() => App.RunEnded += groups.Clear;

    /// <summary>The only instance. If no loaded scene contains one, it is created on an object that survives scene changes.</summary>
    public static KivuUpdateMgr Instance
    {
        get
        {
            if (_instance != null) return _instance!;
            if (Scenes.Find<KivuUpdateMgr>() is { } placed) return _instance = placed;
            return _instance = new GameObject($"[{nameof(KivuUpdateMgr)}-Singleton]") { SurvivesLoads = true }.Add<KivuUpdateMgr>();
        }
    }

    /// <summary>Destroys the manager. Its groups are not ticked until a new manager is created.</summary>
    public static void Destroy()
    {
        if (_instance == null) return;
        if (App.IsPlaying) Destroy(_instance!.Object);
        else DestroyNow(_instance!.Object);
        _instance = null;
    }

    public void Register(UpdateGroup group) => groups.Add(group);
    public void UnRegister(UpdateGroup group) => groups.Remove(group);

    protected override void OnFrame()
    {
        for (var i = 0; i < groups.Count; i++) groups[i].Tick();
    }

    protected override void OnLateFrame()
    {
        for (var i = 0; i < groups.Count; i++) groups[i].LateTick();
    }
}
