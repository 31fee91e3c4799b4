namespace Trelm.UI;

/// <summary>Resizes a widget to enclose the widgets below another object. An example is the speech bubble behind a text.</summary>
[Exposed]
public sealed class UIWidgetAdaption : Component
{
    /// <summary>
    /// The widgets on and below this object are measured. The widget that is resized must not be one of them, or it would grow with each
    /// measurement.
    /// </summary>
    public Transform? BoundRoot;

    /// <summary>Added to the measured width and height, in UI units.</summary>
    public Vector2 Offset;

    /// <summary>True to measure and resize in every frame, not only when <see cref="Reposition"/> is called.</summary>
    public bool isUpdate;

    /// <summary>Widgets whose anchors are updated before the measurement.</summary>
    public List<Widget> RefreshAnchorsBefore = [];

    /// <summary>The widget to resize, or null for the one on this object.</summary>
    public Widget? m_widget;

    /// <summary>
    /// True when <see cref="Reposition"/> has to be repeated as soon as this object is active. It was called while both this object and the
    /// measured one were inactive, and the widgets of an inactive object cannot be measured.
    /// </summary>
    bool isPending;

    /// <summary>Measures the widgets and resizes the widget that encloses them.</summary>
    public void Reposition()
    {
        // The widgets of an inactive object cannot be measured. If this object is inactive, too, try again as soon as it is active.
        // If only the measured object is inactive, it counts as empty.
        var isMeasuredObjectInactive = BoundRoot is { Object.ActiveInHierarchy: false };
        isPending = !Object.ActiveInHierarchy && isMeasuredObjectInactive;
        if (isPending) return;
        if (!m_widget.IsAlive()) m_widget = Get<Widget>();
        foreach (var widget in RefreshAnchorsBefore)
            if (widget.IsAlive()) widget.UpdateAnchors();
        if (BoundRoot == null || !m_widget.IsAlive()) return;
        var contentSize = WidgetBounds.Relative(BoundRoot!, BoundRoot!).Size;
        m_widget.SetSize((int)(contentSize.X + Offset.X), (int)(contentSize.Y + Offset.Y));
    }

    protected override void OnFrame()
    {
        if (isUpdate) Reposition();
    }

    protected override void OnLateFrame()
    {
        if (isPending) Reposition();
    }
}
