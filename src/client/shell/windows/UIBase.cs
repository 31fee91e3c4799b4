using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>
/// Base class of all windows. <see cref="UiModuleMgr"/> calls its methods when a window is created, opened, closed or destroyed.
/// </summary>
[Exposed]
public class UIBase : GameBehaviour
{
    /// <summary>Name of the template that the window was created from.</summary>
    public string UITemplateName = "";

    /// <summary>Id of the window, or the smallest integer before it is set.</summary>
    public int PanelId = int.MinValue;

    /// <summary>Not used by the client, but available to scripts.</summary>
    public string TransParent = "";

    /// <summary>The name under which the open window appears in performance reports.</summary>
    string? performanceTag;

    /// <summary>True when the window has been released. Its object is destroyed at the end of the frame.</summary>
    internal bool isLeaving { get; set; }

    public virtual void OnInit() => PerformanceTracker.Instance?.AddTag($"{Name}->OnInit", autoRemoveOnNextFrame: true);

    /// <param name="doOpen">Shows the window. An override must call it, but may do so later.</param>
    public virtual void BeforeOpen(Action doOpen) => doOpen();

    public virtual void OnOpen()
    {
        if (PerformanceTracker.Instance is not { } tracker) return;
        performanceTag = Name;
        tracker.AddTag(performanceTag, autoRemoveOnNextFrame: false);
    }

    public virtual void OnClose(bool isDelay, bool isDestroy)
    {
        if (performanceTag is not null) PerformanceTracker.Instance?.RemoveTag(performanceTag);
        performanceTag = null;
    }

    /// <summary>Called when the window starts to wait for a delayed close.</summary>
    public virtual void OnDelayClose() { }

    public virtual void OnBeforeDestroy() { }
    public virtual void OnRestartGame() { }
    public virtual LuaTable? GetLuaTable() => null;
}
