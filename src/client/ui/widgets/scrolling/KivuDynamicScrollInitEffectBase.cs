namespace Trelm.UI;

/// <summary>Base class of entrance effects. They animate the cells of a long list when the list has been filled.</summary>
public abstract class KivuDynamicScrollInitEffectBase : Component
{
    /// <summary>Starts the effect for the cells in view.</summary>
    public virtual void DoInitEffect(ScrollArea scroll, List<GameObject> cells) { }
}
