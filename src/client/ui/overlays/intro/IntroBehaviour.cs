namespace Trelm.UI;

/// <summary>Knows the object that a clip of the intro concerns.</summary>
public abstract class IntroBehaviour : PlayableBehaviour
{
    public string str = "";

    public GameObject? Obj { get; set; }
}
