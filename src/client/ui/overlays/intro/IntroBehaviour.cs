namespace Trelm.UI;

/// <summary>Base of the behaviours of intro clips. Holds the object that the clip belongs to.</summary>
public abstract class IntroBehaviour : PlayableBehaviour
{
    public string str = "";

    public GameObject? Obj { get; set; }
}
