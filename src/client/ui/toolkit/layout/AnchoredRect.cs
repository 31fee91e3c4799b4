namespace Trelm.UI;

/// <summary>A rectangle of the UI: the base of widgets and panels, with anchors and an alpha that its parents dim.</summary>
public abstract partial class AnchoredRect : Component
{
    public SideAnchor leftAnchor = new(), rightAnchor = new(), bottomAnchor = new(), topAnchor = new();

    /// <summary>The rectangles right below this one.</summary>
    public readonly UIRectList children = new();

    internal int idxInRectList = -1;

    /// <summary>Is in the list of those whose anchors are followed.</summary>
    internal bool isFollowing;

    AnchoredRect? parentRect;
    float shownAlpha = -1f;
    long anchoredTo = -1;
    bool updatingAnchors;

    /// <summary>Its own alpha, 0 to 1.</summary>
    public abstract float alpha { get; set; }

    /// <summary>The rectangle in its own space, y up.</summary>
    public abstract Rect localRect { get; }

    /// <summary>The nearest rectangle above; null at the top.</summary>
    public AnchoredRect? parent => parentRect;

    /// <summary>
    /// The rectangle that others see when they hold on to an object. A panel that shares its object with a widget counts only where it has a region of its own.
    /// </summary>
    public static AnchoredRect? Of(Transform at)
    {
        var panel = at.Get<WidgetPanel>();
        return panel is { fillsScreen: false } ? panel : (AnchoredRect?)at.Get<Widget>() ?? panel;
    }

    public bool isAnchored => leftAnchor.target != null || rightAnchor.target != null || bottomAnchor.target != null || topAnchor.target != null;

    /// <summary>Grows whenever the rectangle takes another size, for those anchored to it.</summary>
    internal int sizeVersion { get; private protected set; }

    /// <summary>Is always as large as the screen.</summary>
    internal virtual bool fillsScreen => false;

    /// <summary>Alpha times that of everything above.</summary>
    public float GetShownAlpha()
    {
        if (shownAlpha < 0f) shownAlpha = parentRect is null ? alpha : alpha * parentRect.GetShownAlpha();
        return shownAlpha;
    }

    /// <summary>Takes new edges, given in the space of the transform's parent.</summary>
    protected abstract void SetEdges(float left, float right, float bottom, float top);

    /// <summary>Places the rectangle by its anchors now.</summary>
    public void UpdateAnchors()
    {
        if (!isAnchored || updatingAnchors) return;
        updatingAnchors = true; // a circle of anchors ends here
        anchoredTo = Signature();
        var place = localRect;
        var at = Transform.LocalPosition;
        var scale = Transform.LocalScale;
        SetEdges(
            Edge(leftAnchor, RectSide.Left, at.X + place.X * scale.X),
            Edge(rightAnchor, RectSide.Right, at.X + place.Right * scale.X),
            Edge(bottomAnchor, RectSide.Bottom, at.Y + place.Y * scale.Y),
            Edge(topAnchor, RectSide.Top, at.Y + place.Top * scale.Y));
        anchoredTo = Signature();
        updatingAnchors = false;
    }

    /// <summary>Places every rectangle on an object and below it by its anchors now.</summary>
    public static void UpdateAnchors(GameObject top)
    {
        foreach (var rect in top.GetAllBelow<AnchoredRect>()) rect.UpdateAnchors();
    }

    /// <summary>Follows the anchors from the next frame on, whatever they saw last.</summary>
    public void RefreshAnchors()
    {
        anchoredTo = -1;
        Anchors.Follow(this);
    }

    /// <summary>Places the rectangle when something that it holds on to has moved.</summary>
    internal void FollowAnchors()
    {
        if (updatingAnchors) return;
        FollowTarget(leftAnchor);
        FollowTarget(rightAnchor);
        FollowTarget(bottomAnchor);
        FollowTarget(topAnchor);
        if (anchoredTo != Signature()) UpdateAnchors();
    }

    /// <summary>A target that is anchored itself goes first.</summary>
    void FollowTarget(SideAnchor anchor)
    {
        if (anchor.rect is not { isAnchored: true } target) return;
        updatingAnchors = true;
        target.FollowAnchors();
        updatingAnchors = false;
    }

    /// <summary>Tells everything below that its final alpha is to be worked out again.</summary>
    protected void InvalidateAlpha()
    {
        shownAlpha = -1f;
        OnAlphaChanged();
        for (var i = 0; i < children.Count; i++) children[i]!.InvalidateAlpha();
    }

    protected virtual void OnAlphaChanged() { }

    protected override void OnEnabled()
    {
        Link();
        Adopt(Transform);
        leftAnchor.owner = rightAnchor.owner = bottomAnchor.owner = topAnchor.owner = this;
        Anchors.Follow(this);
    }

    protected override void OnDisabled()
    {
        Unlink();
        // what stays active below holds on to the next rectangle above
        while (Object.ActiveInHierarchy && children.Count > 0) children[^1]!.Relink();
    }

    protected override void OnParentChanged()
    {
        if (!IsLive) return;
        Relink();
        anchoredTo = -1;
    }

    /// <summary>Rectangles that were live before this one was fade with it.</summary>
    static void Adopt(Transform at)
    {
        for (var i = 0; i < at.ChildCount; i++)
        {
            var child = at.Child(i);
            WidgetPanel? panel = child.Get<WidgetPanel>();
            Widget? widget = child.Get<Widget>();
            if (panel is { IsLive: true }) panel.Relink();
            if (widget is { IsLive: true }) widget.Relink();
            // one that is about to become live looks for its parent itself
            if (panel is not { Enabled: true } && widget is not { Enabled: true }) Adopt(child);
        }
    }

    /// <summary>Looks for the rectangle above again.</summary>
    void Relink()
    {
        Unlink();
        Link();
    }

    void Link()
    {
        for (var above = Transform.Parent; above is not null && parentRect is null; above = above.Parent)
        {
            // a panel cuts and fades all below it, also what a widget on the same object carries
            if (above.Get<WidgetPanel>() is { IsLive: true } panel) parentRect = panel;
            else if (above.Get<Widget>() is { IsLive: true } widget) parentRect = widget;
        }
        parentRect?.children.Add(this);
        InvalidateAlpha();
    }

    void Unlink()
    {
        parentRect?.children.Remove(this);
        parentRect = null;
    }

    float Edge(SideAnchor anchor, RectSide side, float free)
    {
        if (anchor.target == null) return free;
        var target = TargetRect(anchor);
        return anchor.absolute + (side is RectSide.Left or RectSide.Right
            ? target.X + target.Width * anchor.relative
            : target.Y + target.Height * anchor.relative);
    }

    /// <summary>The target's rectangle in the space of this transform's parent.</summary>
    Rect TargetRect(SideAnchor anchor)
    {
        var target = anchor.target!;
        Rect rect = default;
        var space = target.LocalToWorld;
        if (anchor.rect is { } other) rect = anchor.bSafeArea && other.fillsScreen ? UIScreen.WithoutNotch(other.localRect) : other.localRect;
        else if (target.Get<Camera>() is { Orthographic: true } camera)
        {
            rect = UIScreen.ViewOf(camera);
            if (anchor.bSafeArea) rect = UIScreen.WithoutNotch(rect);
            space = Matrix.Place(target.Position, target.Rotation, Vector3.One);
        }
        var toParent = Transform.Parent is { } parent ? parent.WorldToLocal * space : space;
        Vector3 a = toParent.Point(new(rect.X, rect.Y, 0f)), b = toParent.Point(new(rect.Right, rect.Top, 0f));
        return Rect.FromEdges(MathF.Min(a.X, b.X), MathF.Min(a.Y, b.Y), MathF.Max(a.X, b.X), MathF.Max(a.Y, b.Y));
    }

    long Signature()
    {
        long sum = Transform.Version + sizeVersion;
        return Mix(Mix(Mix(Mix(sum, leftAnchor), rightAnchor), bottomAnchor), topAnchor);

        static long Mix(long sum, SideAnchor anchor)
        {
            if (anchor.target == null) return sum * 31;
            sum = sum * 31 + anchor.target!.Version;
            if (anchor.rect is { } rect) return sum * 31 + rect.sizeVersion + (rect.fillsScreen ? UIScreen.Version : 0);
            return anchor.target.Get<Camera>() is not null ? sum * 31 + UIScreen.Version : sum;
        }
    }
}
