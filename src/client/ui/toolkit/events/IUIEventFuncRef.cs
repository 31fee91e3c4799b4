namespace Trelm.UI;

/// <summary>
/// A control that records which script functions are bound to its events. The script engine keeps these functions in memory until the
/// control releases them.
/// </summary>
public interface IUIEventFuncRef
{
    /// <summary>The bound functions, in the order of binding. It is null until the first one is bound.</summary>
    List<EventFuncId>? EventFuncIds { get; set; }

    /// <summary>Releases a script function that the control no longer needs. The argument is the id of the function.</summary>
    Action<int>? DisposeFunc { get; set; }
}
