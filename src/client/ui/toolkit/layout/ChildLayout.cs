namespace Trelm.UI;

/// <summary>Places the children of its object, once when it starts and whenever asked.</summary>
public abstract class ChildLayout : Component
{
    /// <summary>Inactive children take no place.</summary>
    public bool hideInactive = true;

    /// <summary>Moves the whole back into the panel's region afterwards.</summary>
    public bool staysInPanel;

    [NonSerialized] public Action? onPlaced;

    public List<Transform> GetCells()
    {
        var list = new List<Transform>();
        foreach (var child in Transform.Children)
            if (!hideInactive || child.Object.ActiveSelf) list.Add(child);
        return list;
    }

    /// <summary>Places the children now.</summary>
    public abstract void Reposition();

    protected override void OnStarted() => Reposition();

    /// <summary>Once the children are placed.</summary>
    protected void Settle()
    {
        if (staysInPanel && Object.GetAbove<WidgetPanel>() is { } panel)
        {
            var bounds = WidgetBounds.Relative(panel.Transform, Transform);
            Transform.LocalPosition += panel.OffsetToFit(new(bounds.Min.X, bounds.Min.Y), new(bounds.Max.X, bounds.Max.Y));
        }
        // they may have become fewer
        Object.GetAbove<ScrollArea>()?.CloseGap();
    }
}
