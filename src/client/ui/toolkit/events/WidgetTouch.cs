namespace Trelm.UI;

/// <summary>The state of one finger, or of the mouse, on the UI.</summary>
public sealed class WidgetTouch
{
    /// <summary>Position on the screen, in pixels from the bottom left corner.</summary>
    public Vector2 pos { get; internal set; }
    public Vector2 delta { get; internal set; }
    /// <summary>Distance from the position where the touch began, in pixels.</summary>
    public Vector2 travel { get; internal set; }

    /// <summary>The topmost object under the finger now.</summary>
    public GameObject? current { get; internal set; }

    /// <summary>The object on which the touch began.</summary>
    public GameObject? pressed { get; internal set; }

    /// <summary>The object that receives the drag events. Set another one to pass the drag on.</summary>
    public GameObject? dragged { get; set; }

    public bool isDrag { get; internal set; }

    /// <summary>The object that was last told that a dragged object is over it.</summary>
    internal GameObject? over;
}
