namespace Trelm.UI;

/// <summary>Tells when its object is pressed for long. The place of that component on buttons; it notices nothing yet.</summary>
public sealed class LongPressedButton : Component;
