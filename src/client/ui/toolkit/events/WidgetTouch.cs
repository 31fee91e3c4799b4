namespace Trelm.UI;

/// <summary>The state of one finger, or of the mouse, on the UI.</summary>
public sealed class WidgetTouch
{
    /// <summary>Position on the screen, in pixels from the bottom left corner.</summary>
    public Vector2 pos { get; internal set; }

    /// <summary>Movement since the last frame, in pixels.</summary>
    public Vector2 delta { get; internal set; }

    /// <summary>Movement since the touch began, in pixels.</summary>
    public Vector2 travel { get; internal set; }

    /// <summary>The topmost object under the finger now.</summary>
    public GameObject? current { get; internal set; }

    /// <summary>The object on which the touch began.</summary>
    public GameObject? pressed { get; internal set; }

    /// <summary>
    /// The object that receives the drag events. A callback can set another object, which then receives the rest of the drag.
    /// </summary>
    public GameObject? dragged { get; set; }

    /// <summary>True when the finger has moved so far that the touch is a drag and no longer a click.</summary>
    public bool isDrag { get; internal set; }

    /// <summary>The object that has received the last OnDragOver event, or the one on which the touch began.</summary>
    internal GameObject? over;
}
