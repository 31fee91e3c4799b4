namespace Trelm.UI;

/// <summary>Base class of entrance effects for grids, which hide all children of a grid and then show them again group by group.</summary>
public abstract class GroupedEntrance : UIGridBaseEffect
{
    /// <summary>Seconds between two groups. With 0 there is no effect, and the children stay as they are.</summary>
    public float mFadeInIntervals;

    /// <summary>Number of children that appear together.</summary>
    public int mGroupCount = 1;

    /// <summary>The children that take part in the running effect, or null when none is running.</summary>
    List<Transform>? mList;

    /// <summary>The running effect, or null.</summary>
    Routine? mCorFadeIn;

    /// <summary>Number of children that have been shown again.</summary>
    int shownCount;

    /// <summary>Starts the effect. An effect that is still running ends first.</summary>
    public override void DoGridEffect(List<Transform> list)
    {
        if (!App.IsPlaying) return;
        DoReset(reposition: true);
        if (mFadeInIntervals <= 0f || !Object.ActiveInHierarchy) return;
        mList = list;
        shownCount = 0;
        mCorFadeIn = Run(ShowGroups(list));
    }

    /// <summary>Stops the effect and restores the children that are still hidden.</summary>
    public override void DoReset(bool reposition)
    {
        if (!App.IsPlaying || mList is not { } list) return;
        mCorFadeIn?.Stop();
        for (var i = shownCount; i < list.Count; i++)
            if (list[i].IsAlive()) RestoreChild(list[i], i, reposition);
        End();
    }

    /// <summary>Saves the state of the children, then hides them.</summary>
    protected abstract void HideChildren(List<Transform> list);

    /// <summary>Shows a child again in its saved state, when its turn has come.</summary>
    protected abstract void ShowChild(Transform child, int index);

    /// <summary>Restores a child that was still hidden when the effect was stopped.</summary>
    /// <param name="reposition">True to also move the child back to its place, if the effect has moved it.</param>
    protected abstract void RestoreChild(Transform child, int index, bool reposition);

    /// <summary>Called when the effect has ended or was stopped.</summary>
    protected virtual void OnEnd() { }

    /// <summary>Runs the effect: hides all children, and then shows one group after each interval.</summary>
    IEnumerator<Wait> ShowGroups(List<Transform> list)
    {
        HideChildren(list);
        yield return Wait.Frame;
        while (shownCount < list.Count)
        {
            var groupEnd = Math.Min(shownCount + Math.Max(1, mGroupCount), list.Count);
            while (shownCount < groupEnd)
            {
                var index = shownCount++;
                if (list[index].IsAlive()) ShowChild(list[index], index);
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
