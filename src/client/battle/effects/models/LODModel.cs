namespace Trelm.Battle;

/// <summary>A model that is visible only within a range of camera heights.</summary>
public sealed class LODModel
{
    public GameObject? obj;

    /// <summary>The lowest and the highest camera height at which the model is visible, both included.</summary>
    public Vector2 displayRange;

    /// <summary>True while the model is shown.</summary>
    [NonSerialized] public bool visible;
}
