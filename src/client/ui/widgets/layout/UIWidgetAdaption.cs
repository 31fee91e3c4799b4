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

    /// <summary>Added to the measured width and height, in UI pixels.</summary>
    public Vector2 Offset;

    /// <summary>True to measure and resize in every frame, not only when <see cref="Reposition"/> is called.</summary>
    public bool isUpdate;

    /// <summary>Widgets whose anchors are updated before the measurement.</summary>
    public List<Widget> RefreshAnchorsBefore = [];

    public Widget? m_widget;

    /// <summary>
    /// True when <see cref="Reposition"/> was called while both this object and the measured one were inactive, where nothing can be measured.
    /// The next frame in which the object is active then does the work.
    /// </summary>
    bool isDue;

    public void Reposition()
    {
        isDue = !Object.ActiveInHierarchy && BoundRoot is { Object.ActiveInHierarchy: false };
        if (isDue) return;
        if (!m_widget.IsAlive()) m_widget = Get<Widget>();
        foreach (var widget in RefreshAnchorsBefore)
            if (widget.IsAlive()) widget.UpdateAnchors();
        if (BoundRoot == null || !m_widget.IsAlive()) return;
        var room = WidgetBounds.Relative(BoundRoot!, BoundRoot!).Size;
        m_widget.SetSize((int)(room.X + Offset.X), (int)(room.Y + Offset.Y));
    }

    protected override void OnFrame()
    {
        if (isUpdate) Reposition();
    }

    protected override void OnLateFrame()
    {
        if (isDue) Reposition();
    }
}
