namespace Trelm.UI;

/// <summary>A control that remembers which script functions were bound to it, so that they can be let go.</summary>
public interface IUIEventFuncRef
{
    /// <summary>In the order of binding; null before the first.</summary>
    List<EventFuncId>? EventFuncIds { get; set; }

    /// <summary>Tells the scripts that a function id is no longer held.</summary>
    Action<int>? DisposeFunc { get; set; }
}
