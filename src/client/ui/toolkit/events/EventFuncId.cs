namespace Trelm.UI;

/// <summary>
/// Identifies a script function that a control calls when an event happens: x is the kind of event, and y the id of the function.
/// </summary>
[Exposed] public readonly record struct EventFuncId(int x, int y);
