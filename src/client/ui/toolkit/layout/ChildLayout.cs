namespace Trelm.UI;

/// <summary>
/// Base class of layouts. A layout positions the children of its object once at the start, and on each call of <see cref="Reposition"/>.
/// </summary>
public abstract class ChildLayout : Component
{
    /// <summary>Skips inactive children, so that they leave no gap.</summary>
    public bool hideInactive = true;

    /// <summary>After the layout, moves this object so that its children lie within the region of the panel above.</summary>
    public bool staysInPanel;

    /// <summary>Called after each layout.</summary>
    [NonSerialized] public Action? onPlaced;

    /// <summary>Returns the children that take part in the layout.</summary>
    public List<Transform> GetCells()
    {
        var list = new List<Transform>();
        foreach (var child in Transform.Children)
            if (!hideInactive || child.Object.ActiveSelf) list.Add(child);
        return list;
    }

    /// <summary>Positions the children immediately.</summary>
    public abstract void Reposition();

    protected override void OnStarted() => Reposition();

    /// <summary>
    /// Finishes a layout: moves the object into its panel if required, and closes a gap at the end of the scroll area above.
    /// </summary>
    protected void FinishLayout()
    {
        if (staysInPanel && Object.GetAbove<WidgetPanel>() is { } panel)
        {
            var bounds = WidgetBounds.Relative(panel.Transform, Transform);
            Transform.LocalPosition += panel.OffsetToFit(new(bounds.Min.X, bounds.Min.Y), new(bounds.Max.X, bounds.Max.Y));
        }
        // If children have been removed, the content is shorter now, which leaves a gap at the end of a scroll area.
        Object.GetAbove<ScrollArea>()?.CloseGapAtEnd();
    }
}
