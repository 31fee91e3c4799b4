namespace Trelm.UI;

/// <summary>Stages the entrance of a list's freshly filled cells.</summary>
public abstract class KivuDynamicScrollInitEffectBase : Component
{
    public virtual void DoInitEffect(ScrollArea scroll, List<GameObject> cells) { }
}
