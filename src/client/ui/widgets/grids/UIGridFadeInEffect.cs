namespace Trelm.UI;

/// <summary>Hides the children of a grid and shows them again group by group.</summary>
public sealed class UIGridFadeInEffect : GroupedEntrance
{
    /// <summary>For each child, whether it was active before the effect.</summary>
    bool[] mDefault = [];

    protected override void HideChildren(List<Transform> list)
    {
        mDefault = [.. list.Select(child => child.Object.ActiveSelf)];
        foreach (var child in list) child.Object.SetActive(false);
    }

    protected override void ShowChild(Transform child, int index) => child.Object.SetActive(mDefault[index]);
    protected override void RestoreChild(Transform child, int index, bool reposition) => child.Object.SetActive(mDefault[index]);
}
