namespace Trelm.UI;

/// <summary>Makes its widget as large as what lies below another object, the bubble behind a text for example.</summary>
[Exposed]
public sealed class UIWidgetAdaption : Component
{
    /// <summary>Its widgets are measured; the own one must not be among them, or it grows for ever.</summary>
    public Transform? BoundRoot;

    /// <summary>Added to width and height.</summary>
    public Vector2 Offset;

    /// <summary>Follows in every frame, not only when asked.</summary>
    public bool isUpdate;

    /// <summary>Placed by their anchors before the measuring.</summary>
    public List<Widget> RefreshAnchorsBefore = [];

    public Widget? m_widget;

    /// <summary>It was asked while all was hidden, when nothing can be measured.</summary>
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
