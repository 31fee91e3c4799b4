namespace Trelm.Battle;

/// <summary>A model, and the heights of the camera between which it shows.</summary>
public sealed class LODModel
{
    public GameObject? obj;

    /// <summary>The lowest and the highest, both included.</summary>
    public Vector2 displayRange;

    [NonSerialized] public bool visible;
}
