namespace Trelm.UI;

/// <summary>A script function bound to a control: the kind of event (x) and the function's id (y).</summary>
[Exposed] public readonly record struct EventFuncId(int x, int y);
