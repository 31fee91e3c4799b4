namespace Trelm.UI;

/// <summary>Records and releases the script functions that are bound to a control.</summary>
public static class UIEventFuncExtension
{
    const int All = -1;

    public static void BindDispose(this IUIEventFuncRef owner, Action<int>? action) => owner.DisposeFunc = action;

    /// <summary>Records a bound function. If isAdd is false, the earlier functions for the same kind of event are released first.</summary>
    public static void AddEventFuncRef(this IUIEventFuncRef owner, int type, int funcId, bool isAdd)
    {
        if (!isAdd) owner.DisposeEventFuncRef(type);
        (owner.EventFuncIds ??= new(1)).Add(new(type, funcId));
    }

    public static void DisposeEventFuncRef(this IUIEventFuncRef owner, int type) => Dispose(owner, type);

    public static void DisposeAllEventFuncRef(this IUIEventFuncRef owner) => Dispose(owner, All);

    static void Dispose(IUIEventFuncRef owner, int type)
    {
        if (owner.DisposeFunc is not { } dispose || owner.EventFuncIds is not { } ids) return;
        for (var i = ids.Count - 1; i >= 0; i--)
        {
            // Releasing a function can lead to the release of others, so the list may have become shorter than i.
            if (i >= ids.Count) continue;
            var (eventType, funcId) = ids[i];
            if (type != All && eventType != type) continue;
            ids.RemoveAt(i);
            dispose(funcId);
        }
    }
}
