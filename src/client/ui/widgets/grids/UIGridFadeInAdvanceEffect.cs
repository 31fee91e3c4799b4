namespace Trelm.UI;

/// <summary>
/// Moves the children of a grid far outside the screen, then brings them back group by group. Each child starts its own entrance animation
/// when it is back.
/// </summary>
public sealed class UIGridFadeInAdvanceEffect : GroupedEntrance
{
    /// <summary>Position of the hidden children, far outside the screen.</summary>
    public Vector3 mOutScreenPos = new(2147483648f, 2147483648f, 0f);

    /// <summary>Position of each child before the effect.</summary>
    Vector3[] mDefault = [];

    /// <summary>The scroll area that is disabled during the effect, or null.</summary>
    ScrollArea? disabledScrollArea;

    /// <summary>Moves all children outside the screen, and disables the scroll area that contains the grid.</summary>
    protected override void HideChildren(List<Transform> list)
    {
        mDefault = [.. list.Select(child => child.LocalPosition)];
        foreach (var child in list) child.LocalPosition = mOutScreenPos;
        // The scroll area would treat the children outside the screen as content to scroll to, so disable it until they are back.
        if (Object.GetAbove<ScrollArea>() is not { Enabled: true } area) return;
        disabledScrollArea = area;
        area.Enabled = false;
    }

    /// <summary>Moves a child from outside the screen to its place in the grid, and starts its entrance animation.</summary>
    protected override void ShowChild(Transform child, int index)
    {
        child.LocalPosition = mDefault[index];
        if (child.Get<UIGridAdvanceEffectTrigger>() is { } trigger)
        {
            trigger.DoInitEffect();
            return;
        }
        // The message says that the child needs a UIGridAdvanceEffectTrigger.
        Log.Warning(child.Name + "节点需要挂载UIGridAdvanceEffectTrigger。");
        // Without a trigger, reactivate the child: this restarts animations that play when it becomes active.
        child.Object.SetActive(false);
        child.Object.SetActive(true);
    }

    protected override void RestoreChild(Transform child, int index, bool reposition)
    {
        if (reposition) child.LocalPosition = mDefault[index];
    }

    protected override void OnEnd()
    {
        if (disabledScrollArea.IsAlive()) disabledScrollArea.Enabled = true;
        disabledScrollArea = null;
    }
}
