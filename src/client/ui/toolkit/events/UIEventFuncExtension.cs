namespace Trelm.UI;

/// <summary>Recording and letting go of the script functions bound to a control.</summary>
public static class UIEventFuncExtension
{
    const int All = -1;

    public static void BindDispose(this IUIEventFuncRef owner, Action<int>? action) => owner.DisposeFunc = action;

    /// <summary>Records an id; unless it is added, the earlier ones of its kind are let go first.</summary>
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
            // a disposal may have shortened the list
            if (i >= ids.Count || type != All && ids[i].x != type) continue;
            var id = ids[i].y;
            ids.RemoveAt(i);
            dispose(id);
        }
    }
}
