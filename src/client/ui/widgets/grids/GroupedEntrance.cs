namespace Trelm.UI;

/// <summary>Puts the children of a grid away and brings them back group by group.</summary>
public abstract class GroupedEntrance : UIGridBaseEffect
{
    /// <summary>Seconds between two groups; 0 leaves the children alone.</summary>
    public float mFadeInIntervals;
    public int mGroupCount = 1;

    List<Transform>? mList;
    Routine? mCorFadeIn;

    /// <summary>How many of the children are back.</summary>
    int shown;

    public override void DoGridEffect(List<Transform> list)
    {
        if (!App.IsPlaying) return;
        DoReset(true);
        if (mFadeInIntervals <= 0f || !Object.ActiveInHierarchy) return;
        (mList, shown) = (list, 0);
        mCorFadeIn = Run(BringIn(list));
    }

    public override void DoReset(bool reposition)
    {
        if (!App.IsPlaying || mList is not { } list) return;
        mCorFadeIn?.Stop();
        for (var i = shown; i < list.Count; i++)
            if (list[i].IsAlive()) PutBack(list[i], i, reposition);
        End();
    }

    /// <summary>Remembers how the children are, and puts them away.</summary>
    protected abstract void PutAway(List<Transform> list);

    protected abstract void BringIn(Transform child, int index);

    /// <summary>The entrance was broken off before this child's turn.</summary>
    protected abstract void PutBack(Transform child, int index, bool reposition);

    protected virtual void OnEnd() { }

    IEnumerator<Wait> BringIn(List<Transform> list)
    {
        PutAway(list);
        yield return Wait.Frame;
        while (shown < list.Count)
        {
            for (var end = Math.Min(shown + Math.Max(1, mGroupCount), list.Count); shown < end;)
            {
                var next = shown++;
                if (list[next].IsAlive()) BringIn(list[next], next);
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
