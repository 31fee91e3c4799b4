namespace Trelm.UI;

/// <summary>
/// Keeps two widgets side by side, for example an icon and its text. The gap between them stays the same when their widths change.
/// </summary>
public sealed class UIImageLabel : Component
{
    public enum EPivot { Left, Center, Right }

    /// <summary>Square of the distance from which a widget counts as moved.</summary>
    const float MinMoveSquared = 0.1f;

    [Serialised("pivot")] EPivot pivot = EPivot.Center;
    public Widget? left, right;

    /// <summary>Gap between the two widgets, in UI units. Measured again when other code moves one of them.</summary>
    [Serialised("space")] float m_space;

    /// <summary>Positions that the last layout gave to the widgets. If one is elsewhere, other code has moved it.</summary>
    Vector3 cacheLeftPosition, cacheRightPosition;

    /// <summary>
    /// Selects which point lies at the position of this object: the left end, the centre or the right end of both widgets together.
    /// </summary>
    public EPivot Pivot
    {
        get => pivot;
        set
        {
            pivot = value;
            Layout();
        }
    }

    protected override void OnEnabled()
    {
        if (!left.IsAlive() || !right.IsAlive()) return;
        cacheLeftPosition = left.Transform.LocalPosition;
        cacheRightPosition = right.Transform.LocalPosition;
    }

    protected override void OnLateFrame() => Layout();

    /// <summary>Places both widgets next to each other, with the pivot of the pair at the position of this object.</summary>
    void Layout()
    {
        if (!left.IsAlive() || !right.IsAlive()) return;
        // The pair belongs to this object if at least one of the widgets is its child. Leave any other pair where it is.
        var isOwnPair = ReferenceEquals(left.Transform.Parent, Transform) || ReferenceEquals(right.Transform.Parent, Transform);
        if (!isOwnPair) return;
        // If other code has moved a widget, keep the new gap between the two.
        if (HasMoved(left, cacheLeftPosition) || HasMoved(right, cacheRightPosition)) MeasureSpace();

        // Both widgets get the same pivot as the pair. The x of a widget is the position of its pivot: its left side, centre or right side.
        // To centre the pair, each widget moves aside by half of the space that the gap and the other widget take.
        float leftWidth = WidthOf(left), rightWidth = WidthOf(right);
        var (widgetPivot, leftX, rightX) = pivot switch
        {
            EPivot.Left => (PivotPoint.Left, 0f, leftWidth + m_space),
            EPivot.Right => (PivotPoint.Right, -(rightWidth + m_space), 0f),
            _ => (PivotPoint.Center, -(m_space + rightWidth) / 2f, (m_space + leftWidth) / 2f),
        };
        cacheLeftPosition = Place(left, widgetPivot, leftX, cacheLeftPosition.Y);
        cacheRightPosition = Place(right, widgetPivot, rightX, cacheRightPosition.Y);
    }

    /// <summary>Measures the gap between the right side of the left widget and the left side of the right one.</summary>
    void MeasureSpace()
    {
        var rightCenterX = right!.localCenter.X + right.Transform.LocalPosition.X;
        var centerDistance = rightCenterX - left!.localCenter.X - left.Transform.LocalPosition.X;
        m_space = centerDistance - WidthOf(right) / 2f - WidthOf(left) / 2f;
    }

    static bool HasMoved(Widget widget, Vector3 from) => Vector3.DistanceSquared(widget.Transform.LocalPosition, from) > MinMoveSquared;

    /// <summary>Returns the width that a widget needs in the pair, which is 0 while the widget is hidden.</summary>
    static float WidthOf(Widget widget) => widget.Object.ActiveSelf ? widget.width : 0f;

    /// <summary>Changes the pivot of a widget, places the pivot at x and y in the space of its parent, and returns this position.</summary>
    static Vector3 Place(Widget widget, PivotPoint pivot, float x, float y)
    {
        widget.pivot = pivot;
        return widget.Transform.LocalPosition = new(x, y, 0f);
    }
}
