namespace Trelm.UI;

/// <summary>An invisible surface that keeps touches from what lies behind it.</summary>
public sealed class UIEventReceiver : PointerArea;
