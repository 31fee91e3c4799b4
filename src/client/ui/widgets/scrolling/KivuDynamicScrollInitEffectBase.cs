namespace Trelm.UI;

/// <summary>Base of entrance effects, which animate the cells of a list when the list has been filled.</summary>
public abstract class KivuDynamicScrollInitEffectBase : Component
{
    public virtual void DoInitEffect(ScrollArea scroll, List<GameObject> cells) { }
}
