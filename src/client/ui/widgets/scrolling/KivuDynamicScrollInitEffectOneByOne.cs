namespace Trelm.UI;

/// <summary>Shows the cells of a newly filled list one after another. The list cannot be scrolled until all cells are visible.</summary>
public sealed class KivuDynamicScrollInitEffectOneByOne : KivuDynamicScrollInitEffectBase
{
    /// <summary>Seconds from one cell to the next. With 0 there is no effect, and all cells are visible at once.</summary>
    public float mFadeInIntervals;

    /// <summary>The cells that take part in the current effect.</summary>
    readonly List<Widget> mList = [];

    /// <summary>The scroll area that is disabled during the effect.</summary>
    ScrollArea? mScroll;

    /// <summary>The running effect, or null.</summary>
    Routine? mCorFadeIn;

    /// <summary>Starts the effect. An effect that is still running ends first.</summary>
    public override void DoInitEffect(ScrollArea scroll, List<GameObject> cells)
    {
        if (!App.IsPlaying) return;
        Reset();
        if (mFadeInIntervals <= 0f) return;
        mScroll = scroll;
        foreach (var cell in cells) mList.Add(cell.GetOrAdd<Widget>());
        // No effect can run on an inactive object, so all cells stay visible.
        if (!Object.ActiveInHierarchy) return;
        // The player must not scroll to cells that are still invisible.
        scroll.Enabled = false;
        mCorFadeIn = Run(FadeIn());
    }

    protected override void OnDisabled() => Reset();

    /// <summary>Makes all cells invisible, and then shows one after each interval.</summary>
    IEnumerator<Wait> FadeIn()
    {
        foreach (var widget in mList)
        {
            // A cell can have a component that reacts when this effect hides and shows the cell.
            widget.alpha = 0f;
            widget.Get<KivuDyamicScrollItemLinkBase>()?.DoReset(widget.Object);
        }
        yield return Wait.Frame;
        for (var i = 0; i < mList.Count; i++)
        {
            var widget = mList[i];
            if (widget.IsAlive())
            {
                widget.alpha = 1f;
                widget.Get<KivuDyamicScrollItemLinkBase>()?.DoInitEffect(widget.Object);
            }
            yield return Wait.Seconds(mFadeInIntervals);
        }
        Finish();
    }

    /// <summary>Stops the effect, shows all cells and resets the components that react to the effect.</summary>
    void Reset()
    {
        mCorFadeIn?.Stop();
        foreach (var widget in mList)
        {
            if (!widget.IsAlive()) continue;
            widget.alpha = 1f;
            widget.Get<KivuDyamicScrollItemLinkBase>()?.DoReset(widget.Object);
        }
        Finish();
    }

    /// <summary>Ends the effect: the list can be scrolled again, and the references to its cells are removed.</summary>
    void Finish()
    {
        // Only an effect that has really started has disabled the scroll area.
        if (mCorFadeIn is not null && mScroll.IsAlive()) mScroll.Enabled = true;
        mScroll = null;
        mCorFadeIn = null;
        mList.Clear();
    }
}
