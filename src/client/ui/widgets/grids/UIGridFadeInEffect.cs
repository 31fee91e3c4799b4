namespace Trelm.UI;

/// <summary>Hides the children of a grid and brings them back group by group.</summary>
public sealed class UIGridFadeInEffect : UIGridBaseEffect
{
    /// <summary>Seconds between two groups; 0 leaves the children alone.</summary>
    public float mFadeInIntervals;
    public int mGroupCount = 1;

    List<Transform>? mList;
    bool[]? mDefault;
    Routine? mCorFadeIn;

    public override void DoGridEffect(List<Transform> list)
    {
        if (!App.IsPlaying) return;
        DoReset(true);
        if (mFadeInIntervals <= 0f) return;
        mList = list;
        if (Object.ActiveInHierarchy) mCorFadeIn = Run(FadeIn(list));
    }

    public override void DoReset(bool reposition)
    {
        if (!App.IsPlaying) return;
        mCorFadeIn?.Stop();
        mCorFadeIn = null;
        for (var i = 0; mList is not null && mDefault is not null && i < mList.Count; i++) Restore(i);
        mList = null;
        mDefault = null;
    }

    IEnumerator<Wait> FadeIn(List<Transform> list)
    {
        mDefault = [.. list.Select(child => child.Object.ActiveSelf)];
        foreach (var child in list) child.Object.SetActive(false);
        yield return Wait.Frame;
        for (var i = 0; i < list.Count;)
        {
            for (var end = Math.Min(i + Math.Max(1, mGroupCount), list.Count); i < end; i++) Restore(i);
            yield return Wait.Seconds(mFadeInIntervals);
        }
        mList = null;
        mDefault = null;
    }

    void Restore(int index)
    {
        if (mList![index].IsAlive()) mList[index].Object.SetActive(mDefault![index]);
    }
}
