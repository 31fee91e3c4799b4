namespace Trelm.UI.Kivu;

/// <summary>
/// A UI component whose <see cref="Tick"/> and <see cref="LateTick"/> are called once per frame, together with those of all components of
/// the same type.
/// </summary>
public abstract class Updatable : Component
{
    /// <summary>Index of this component in its group, or -1 when it is in none.</summary>
    public int idxInGroup = -1;

    /// <summary>Called once per frame, in the update phase.</summary>
    public virtual void Tick() { }

    /// <summary>Called once per frame, in the late update phase.</summary>
    public virtual void LateTick() { }
}
