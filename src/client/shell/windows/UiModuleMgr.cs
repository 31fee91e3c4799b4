namespace Trelm.Shell;

/// <summary>Keeps the windows of the user interface.</summary>
public sealed class UiModuleMgr
{
    public static UiModuleMgr Instance => field ??= new();

    /// <summary>Where windows hang when no other parent is given.</summary>
    public Transform? UiRootTrans
    {
        get => field == null ? field = MainLoop.Instance?.Transform.Find("UI Root") : field;
    }

    public void Update() { }
}
