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

    /// <summary>A text that scripts can store in the window. The client does not use it.</summary>
    public string TransParent = "";

    /// <summary>The name under which the open window appears in performance reports.</summary>
    string? performanceTag;

    /// <summary>True when the window has been released. Its object is destroyed at the end of the frame.</summary>
    internal bool isLeaving { get; set; }

    /// <summary>Called once, when the window has been created.</summary>
    public virtual void OnInit() => PerformanceTracker.Instance?.AddTag($"{Name}->OnInit", autoRemoveOnNextFrame: true);

    /// <summary>Called before the window is shown. An override can delay this, for example until data has arrived.</summary>
    /// <param name="doOpen">Shows the window. An override must call it, but may do so later.</param>
    public virtual void BeforeOpen(Action doOpen) => doOpen();

    /// <summary>Called each time the window has been shown.</summary>
    public virtual void OnOpen()
    {
        if (PerformanceTracker.Instance is not { } tracker) return;
        performanceTag = Name;
        tracker.AddTag(performanceTag, autoRemoveOnNextFrame: false);
    }

    /// <summary>Called when the window has been hidden.</summary>
    /// <param name="isDelay">True when the window was closed after a delay.</param>
    /// <param name="isDestroy">True when the window is destroyed afterwards.</param>
    public virtual void OnClose(bool isDelay, bool isDestroy)
    {
        if (performanceTag is not null) PerformanceTracker.Instance?.RemoveTag(performanceTag);
        performanceTag = null;
    }

    /// <summary>Called when the window starts to wait for a delayed close.</summary>
    public virtual void OnDelayClose() { }

    public virtual void OnBeforeDestroy() { }
    public virtual void OnRestartGame() { }

    /// <summary>Returns the table of the window's script, or null for a window without a script.</summary>
    public virtual LuaTable? GetLuaTable() => null;
}
