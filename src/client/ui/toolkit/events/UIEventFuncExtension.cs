namespace Trelm.UI;

/// <summary>Records and releases the script functions that are bound to a control.</summary>
public static class UIEventFuncExtension
{
    /// <summary>Stands for all kinds of events.</summary>
    const int All = -1;

    /// <summary>Sets the callback that releases a script function by its id.</summary>
    public static void BindDispose(this IUIEventFuncRef owner, Action<int>? action) => owner.DisposeFunc = action;

    /// <summary>
    /// Records a script function that was bound to a kind of event. If isAdd is false, it replaces the earlier functions for this kind of
    /// event, which are released.
    /// </summary>
    public static void AddEventFuncRef(this IUIEventFuncRef owner, int type, int funcId, bool isAdd)
    {
        if (!isAdd) owner.DisposeEventFuncRef(type);
        (owner.EventFuncIds ??= new(1)).Add(new(type, funcId));
    }

    /// <summary>Releases the script functions that are bound to one kind of event.</summary>
    public static void DisposeEventFuncRef(this IUIEventFuncRef owner, int type) => Dispose(owner, type);

    /// <summary>Releases all script functions of the control.</summary>
    /// <remarks>
    /// Destroyed controls call this in OnRelease. They do not get OnDestroyed if they were never active, such as a button on a page that
    /// the player has not opened.
    /// </remarks>
    public static void DisposeAllEventFuncRef(this IUIEventFuncRef owner) => Dispose(owner, All);

    /// <summary>Releases the script functions for one kind of event, or for all kinds, beginning with the newest.</summary>
    static void Dispose(IUIEventFuncRef owner, int type)
    {
        if (owner.DisposeFunc is not { } dispose || owner.EventFuncIds is not { } ids) return;
        for (var i = ids.Count - 1; i >= 0; i--)
        {
            // Releasing a function can make a script release others, so the list may have become shorter than the index.
            if (i >= ids.Count) continue;
            var (eventType, funcId) = ids[i];
            if (type != All && eventType != type) continue;
            ids.RemoveAt(i);
            dispose(funcId);
        }
    }
}
