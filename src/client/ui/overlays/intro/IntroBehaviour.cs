namespace Trelm.UI;

/// <summary>Base of the behaviours of intro clips. Holds the object that the clip belongs to.</summary>
public abstract class IntroBehaviour : PlayableBehaviour
{
    /// <summary>A text that can be set in the timeline. It has no effect.</summary>
    public string str = "";

    /// <summary>The object that the clip belongs to, or null when the scene does not have it.</summary>
    public GameObject? Obj { get; set; }
}
