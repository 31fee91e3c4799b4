namespace Trelm.UI;

/// <summary>Shows the cells of a newly filled list one after another. The list cannot be scrolled until all cells are visible.</summary>
public sealed class KivuDynamicScrollInitEffectOneByOne : KivuDynamicScrollInitEffectBase
{
    /// <summary>Seconds from one cell to the next. With 0 there is no effect, and all cells are visible at once.</summary>
    public float mFadeInIntervals;

    readonly List<Widget> mList = [];
    ScrollArea? mScroll;
    Routine? mCorFadeIn;

    public override void DoInitEffect(ScrollArea scroll, List<GameObject> cells)
    {
        if (!App.IsPlaying) return;
        Reset();
        if (mFadeInIntervals <= 0f) return;
        mScroll = scroll;
        foreach (var cell in cells) mList.Add(cell.GetOrAdd<Widget>());
        if (!Object.ActiveInHierarchy) return;
        scroll.Enabled = false;
        mCorFadeIn = Run(FadeIn());
    }

    protected override void OnDisabled() => Reset();

    IEnumerator<Wait> FadeIn()
    {
        foreach (var widget in mList)
        {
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

    /// <summary>Makes the list scrollable again if the effect had disabled it, and forgets the cells.</summary>
    void Finish()
    {
        if (mCorFadeIn is not null && mScroll.IsAlive()) mScroll.Enabled = true;
        mScroll = null;
        mCorFadeIn = null;
        mList.Clear();
    }
}
