namespace Trelm.UI;

/// <summary>A control that records which script functions are bound to it, so that they can be released.</summary>
public interface IUIEventFuncRef
{
    /// <summary>The bound functions, in the order of binding. It is null until the first one is bound.</summary>
    List<EventFuncId>? EventFuncIds { get; set; }

    /// <summary>Called with the id of a script function that the control no longer needs.</summary>
    Action<int>? DisposeFunc { get; set; }
}
