using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Base of every window: the steps of its life, as the window manager calls them.</summary>
[Exposed]
public class UIBase : GameBehaviour
{
    /// <summary>The template that the window was made from.</summary>
    public string UITemplateName = "";

    /// <summary>The least number while there is none.</summary>
    public int PanelId = int.MinValue;

    /// <summary>Kept for the scripts.</summary>
    public string TransParent = "";

    string? shownTag;

    /// <summary>Given back, and destroyed at the end of the frame.</summary>
    internal bool isLeaving { get; set; }

    public virtual void OnInit() => PerformanceTracker.Instance?.AddTag($"{Name}->OnInit", autoRemoveOnNextFrame: true);

    /// <param name="doOpen">Shows the window; who overrides this may do it later.</param>
    public virtual void BeforeOpen(Action doOpen) => doOpen();

    public virtual void OnOpen() => PerformanceTracker.Instance?.AddTag(shownTag = Name, autoRemoveOnNextFrame: false);

    public virtual void OnClose(bool isDelay, bool isDestroy)
    {
        if (shownTag is not null) PerformanceTracker.Instance?.RemoveTag(shownTag);
        shownTag = null;
    }

    /// <summary>The window will close after a while.</summary>
    public virtual void OnDelayClose() { }

    public virtual void OnBeforeDestroy() { }
    public virtual void OnRestartGame() { }
    public virtual LuaTable? GetLuaTable() => null;
}
