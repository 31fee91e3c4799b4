namespace Trelm.UI;

/// <summary>An invisible area that catches touches, so that the widgets behind it do not receive them.</summary>
public sealed class UIEventReceiver : PointerArea;
