namespace Trelm.UI.Kivu;

/// <summary>A UI component that is ticked through the group of its type.</summary>
public abstract class Updatable : Component
{
    /// <summary>Its place in the group; -1 outside one.</summary>
    public int idxInGroup = -1;

    public virtual void Tick() { }
    public virtual void LateTick() { }
}
