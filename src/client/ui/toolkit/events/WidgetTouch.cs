namespace Trelm.UI;

/// <summary>What one finger has been doing to the UI since it came down.</summary>
public sealed class WidgetTouch
{
    /// <summary>In pixels from the bottom left.</summary>
    public Vector2 pos { get; internal set; }
    public Vector2 delta { get; internal set; }
    public Vector2 travel { get; internal set; }

    /// <summary>The topmost object under the finger now.</summary>
    public GameObject? current { get; internal set; }

    /// <summary>What it came down on.</summary>
    public GameObject? pressed { get; internal set; }

    /// <summary>What gets the drag; scroll views may hand it on.</summary>
    public GameObject? dragged { get; set; }

    public bool isDrag { get; internal set; }

    internal GameObject? over;
}
