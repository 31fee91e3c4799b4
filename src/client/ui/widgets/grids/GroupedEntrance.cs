namespace Trelm.UI;

/// <summary>Base of entrance effects for grids: hides all children of a grid, then shows them again group by group.</summary>
public abstract class GroupedEntrance : UIGridBaseEffect
{
    /// <summary>Seconds between two groups. With 0 there is no effect, and the children stay as they are.</summary>
    public float mFadeInIntervals;

    /// <summary>Number of children that appear together.</summary>
    public int mGroupCount = 1;

    List<Transform>? mList;
    Routine? mCorFadeIn;

    /// <summary>Number of children that have been shown again.</summary>
    int shownCount;

    public override void DoGridEffect(List<Transform> list)
    {
        if (!App.IsPlaying) return;
        DoReset(true);
        if (mFadeInIntervals <= 0f || !Object.ActiveInHierarchy) return;
        mList = list;
        shownCount = 0;
        mCorFadeIn = Run(ShowGroups(list));
    }

    public override void DoReset(bool reposition)
    {
        if (!App.IsPlaying || mList is not { } list) return;
        mCorFadeIn?.Stop();
        for (var i = shownCount; i < list.Count; i++)
            if (list[i].IsAlive()) PutBack(list[i], i, reposition);
        End();
    }

    /// <summary>Saves the state of the children, then hides them.</summary>
    protected abstract void PutAway(List<Transform> list);

    /// <summary>Shows a child again in its saved state, when its turn has come.</summary>
    protected abstract void BringIn(Transform child, int index);

    /// <summary>Restores a child that was still hidden when the effect was stopped.</summary>
    protected abstract void PutBack(Transform child, int index, bool reposition);

    protected virtual void OnEnd() { }

    IEnumerator<Wait> ShowGroups(List<Transform> list)
    {
        PutAway(list);
        yield return Wait.Frame;
        while (shownCount < list.Count)
        {
            var groupEnd = Math.Min(shownCount + Math.Max(1, mGroupCount), list.Count);
            while (shownCount < groupEnd)
            {
                var index = shownCount++;
                if (list[index].IsAlive()) BringIn(list[index], index);
            }
            yield return Wait.Seconds(mFadeInIntervals);
        }
        End();
    }

    void End()
    {
        mList = null;
        mCorFadeIn = null;
        OnEnd();
    }
}
