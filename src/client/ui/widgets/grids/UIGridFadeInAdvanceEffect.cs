namespace Trelm.UI;

/// <summary>Parks the children of a grid far outside the screen and brings them back group by group, each with an entrance of its own.</summary>
public sealed class UIGridFadeInAdvanceEffect : GroupedEntrance
{
    public Vector3 mOutScreenPos = new(2147483648f, 2147483648f, 0f);

    Vector3[] mDefault = [];
    ScrollArea? stopped;

    protected override void PutAway(List<Transform> list)
    {
        mDefault = [.. list.Select(child => child.LocalPosition)];
        foreach (var child in list) child.LocalPosition = mOutScreenPos;
        // what is parked would count as its content
        if (Object.GetAbove<ScrollArea>() is not { Enabled: true } area) return;
        stopped = area;
        area.Enabled = false;
    }

    protected override void BringIn(Transform child, int index)
    {
        child.LocalPosition = mDefault[index];
        if (child.Get<UIGridAdvanceEffectTrigger>() is { } trigger)
        {
            trigger.DoInitEffect();
            return;
        }
        Log.Warning(child.Name + "节点需要挂载UIGridAdvanceEffectTrigger。");
        child.Object.SetActive(false);
        child.Object.SetActive(true);
    }

    protected override void PutBack(Transform child, int index, bool reposition)
    {
        if (reposition) child.LocalPosition = mDefault[index];
    }

    protected override void OnEnd()
    {
        if (stopped.IsAlive()) stopped.Enabled = true;
        stopped = null;
    }
}
