namespace Trelm.UI;

/// <summary>
/// Keeps two widgets side by side, for example an icon and its text. The gap between them stays the same when their widths change.
/// </summary>
public sealed class UIImageLabel : Component
{
    public enum EPivot { Left, Center, Right }

    const float MovedSquared = 0.1f;

    [Serialised("pivot")] EPivot pivot = EPivot.Center;
    public Widget? left, right;

    /// <summary>Gap between the two widgets, in UI pixels. Measured again when other code moves one of them.</summary>
    [Serialised("space")] float m_space;
    Vector3 cacheLeftPosition, cacheRightPosition;

    /// <summary>
    /// Selects which point of the pair is placed at the position of this object: its left end, its centre or its right end.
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

    void Layout()
    {
        if (!left.IsAlive() || !right.IsAlive()) return;
        if (!ReferenceEquals(left.Transform.Parent, Transform) && !ReferenceEquals(right.Transform.Parent, Transform)) return;
        if (HasMoved(left, cacheLeftPosition) || HasMoved(right, cacheRightPosition)) MeasureSpace();

        float leftWidth = WidthOf(left), rightWidth = WidthOf(right);
        var (side, leftX, rightX) = pivot switch
        {
            EPivot.Left => (PivotPoint.Left, 0f, leftWidth + m_space),
            EPivot.Right => (PivotPoint.Right, -(rightWidth + m_space), 0f),
            _ => (PivotPoint.Center, -(m_space + rightWidth) / 2f, (m_space + leftWidth) / 2f),
        };
        cacheLeftPosition = Place(left, side, leftX, cacheLeftPosition.Y);
        cacheRightPosition = Place(right, side, rightX, cacheRightPosition.Y);
    }

    void MeasureSpace() => m_space = right!.localCenter.X + right.Transform.LocalPosition.X - left!.localCenter.X - left.Transform.LocalPosition.X
        - WidthOf(right) / 2f - WidthOf(left) / 2f;

    static bool HasMoved(Widget widget, Vector3 from) => Vector3.DistanceSquared(widget.Transform.LocalPosition, from) > MovedSquared;

    static float WidthOf(Widget widget) => widget.Object.ActiveSelf ? widget.width : 0f;

    static Vector3 Place(Widget widget, PivotPoint pivot, float x, float y)
    {
        widget.pivot = pivot;
        return widget.Transform.LocalPosition = new(x, y, 0f);
    }
}
