namespace Trelm.UI;

/// <summary>
/// A rectangle of the UI, and the base class of widgets and panels.
/// The sides can be anchored to other objects, and the alpha is multiplied with the alpha of its parents.
/// </summary>
public abstract partial class AnchoredRect : Component
{
    public SideAnchor leftAnchor = new(), rightAnchor = new(), bottomAnchor = new(), topAnchor = new();

    /// <summary>The rectangles that have this one as their <see cref="parent"/>.</summary>
    public readonly UIRectList children = new();

    internal int idxInRectList = -1;

    /// <summary>True while <see cref="Anchors"/> updates this rectangle in every frame.</summary>
    internal bool isFollowing;

    AnchoredRect? parentRect;

    /// <summary>The cached result of <see cref="GetShownAlpha"/>, or -1 when it has to be computed again.</summary>
    float shownAlpha = -1f;

    /// <summary>
    /// Combined version of this rectangle and its anchor targets at the last update, or -1 to force the next update. It tells whether
    /// something has moved since.
    /// </summary>
    long lastAnchorVersion = -1;
    bool isUpdatingAnchors;

    /// <summary>Alpha of this rectangle alone, 0 to 1, without the alpha of its parents.</summary>
    public abstract float alpha { get; set; }

    /// <summary>The rectangle in the local space of its transform, with y pointing up.</summary>
    public abstract Rect localRect { get; }

    /// <summary>The nearest live panel or widget on an object above this one, or null.</summary>
    public AnchoredRect? parent => parentRect;

    /// <summary>
    /// Returns the rectangle to use when something is anchored to a transform.
    /// If its object has both a panel and a widget, it is the widget, unless the panel has a region of its own.
    /// </summary>
    public static AnchoredRect? Of(Transform at)
    {
        var panel = at.Get<WidgetPanel>();
        return panel is { fillsScreen: false } ? panel : (AnchoredRect?)at.Get<Widget>() ?? panel;
    }

    /// <summary>True when at least one side is anchored to another object.</summary>
    public bool isAnchored =>
        leftAnchor.target != null || rightAnchor.target != null || bottomAnchor.target != null || topAnchor.target != null;

    /// <summary>Increases with every change of the size, so that rectangles that are anchored to this one notice the change.</summary>
    internal int sizeVersion { get; private protected set; }

    /// <summary>True when the rectangle is always as large as the screen, as for a panel without a region.</summary>
    internal virtual bool fillsScreen => false;

    /// <summary>Returns the alpha to draw with: the rectangle's own alpha, multiplied with that of all parents.</summary>
    public float GetShownAlpha()
    {
        if (shownAlpha < 0f) shownAlpha = parentRect is null ? alpha : alpha * parentRect.GetShownAlpha();
        return shownAlpha;
    }

    /// <summary>Moves and resizes the rectangle to new edges, which are given in the space of the transform's parent.</summary>
    protected abstract void SetEdges(float left, float right, float bottom, float top);

    /// <summary>Moves and resizes the rectangle to match its anchors immediately, instead of in the next frame.</summary>
    public void UpdateAnchors()
    {
        if (!isAnchored || isUpdatingAnchors) return;
        // Rectangles can be anchored to each other in a circle. This flag ends the recursion.
        isUpdatingAnchors = true;
        var rect = localRect;
        var position = Transform.LocalPosition;
        var scale = Transform.LocalScale;
        // Pass the current position of each side, too, because a side without an anchor stays there.
        SetEdges(
            EdgeOf(leftAnchor, RectSide.Left, position.X + rect.X * scale.X),
            EdgeOf(rightAnchor, RectSide.Right, position.X + rect.Right * scale.X),
            EdgeOf(bottomAnchor, RectSide.Bottom, position.Y + rect.Y * scale.Y),
            EdgeOf(topAnchor, RectSide.Top, position.Y + rect.Top * scale.Y));
        // AnchorVersion() changes whenever this rectangle moves, so store it only after the move.
        lastAnchorVersion = AnchorVersion();
        isUpdatingAnchors = false;
    }

    /// <summary>Updates the anchors of all rectangles on an object and below it immediately.</summary>
    public static void UpdateAnchors(GameObject top)
    {
        foreach (var rect in top.GetAllBelow<AnchoredRect>()) rect.UpdateAnchors();
    }

    /// <summary>Makes the next frame update the anchors, even if none of their targets has moved.</summary>
    public void RefreshAnchors()
    {
        lastAnchorVersion = -1;
        Anchors.Follow(this);
    }

    /// <summary>Updates the rectangle if an anchor target has moved or changed its size since the last update.</summary>
    internal void UpdateAnchorsIfOutdated()
    {
        if (isUpdatingAnchors) return;
        // The targets can be anchored as well, so update them first.
        UpdateTargetFirst(leftAnchor);
        UpdateTargetFirst(rightAnchor);
        UpdateTargetFirst(bottomAnchor);
        UpdateTargetFirst(topAnchor);
        if (lastAnchorVersion != AnchorVersion()) UpdateAnchors();
    }

    /// <summary>Updates the target first if it is anchored itself, so that this rectangle uses the target's final position.</summary>
    void UpdateTargetFirst(SideAnchor anchor)
    {
        if (anchor.rect is not { isAnchored: true } target) return;
        // The target can be anchored to this rectangle in turn. This flag ends the recursion.
        isUpdatingAnchors = true;
        target.UpdateAnchorsIfOutdated();
        isUpdatingAnchors = false;
    }

    /// <summary>
    /// Discards the cached alpha of this rectangle and of everything below it. The alpha is computed again when it is needed.
    /// </summary>
    protected void InvalidateAlpha()
    {
        shownAlpha = -1f;
        OnAlphaChanged();
        for (var i = 0; i < children.Count; i++) children[i]!.InvalidateAlpha();
    }

    /// <summary>Called when the alpha to draw with may have changed.</summary>
    protected virtual void OnAlphaChanged() { }

    protected override void OnEnabled()
    {
        JoinParent();
        RejoinParentsBelow(Transform);
        leftAnchor.owner = rightAnchor.owner = bottomAnchor.owner = topAnchor.owner = this;
        Anchors.Follow(this);
    }

    protected override void OnDisabled()
    {
        LeaveParent();
        // If only this component was disabled, its object and the children stay active. Attach the children to the next rectangle above.
        while (Object.ActiveInHierarchy && children.Count > 0) children[^1]!.RejoinParent();
    }

    protected override void OnParentChanged()
    {
        if (!IsLive) return;
        RejoinParent();
        lastAnchorVersion = -1;
    }

    /// <summary>
    /// Makes the nearest rectangles below a transform search for their parent again. Called when a rectangle of this transform has been
    /// enabled, because this rectangle is their parent from now on.
    /// </summary>
    static void RejoinParentsBelow(Transform top)
    {
        for (var i = 0; i < top.ChildCount; i++)
        {
            var child = top.Child(i);
            var panel = child.Get<WidgetPanel>();
            var widget = child.Get<Widget>();
            if (panel is { IsLive: true }) panel.RejoinParent();
            if (widget is { IsLive: true }) widget.RejoinParent();
            // The rectangles below an enabled one belong to it, so search no deeper. If it is enabled but not live yet, its own OnEnabled
            // will call this method for them.
            var hasEnabledRect = panel is { Enabled: true } || widget is { Enabled: true };
            if (!hasEnabledRect) RejoinParentsBelow(child);
        }
    }

    /// <summary>Leaves the parent rectangle, and joins the one that is the nearest now.</summary>
    void RejoinParent()
    {
        LeaveParent();
        JoinParent();
    }

    /// <summary>Finds the parent rectangle, which is the nearest live one above, and adds this rectangle to its children.</summary>
    void JoinParent()
    {
        for (var above = Transform.Parent; above is not null && parentRect is null; above = above.Parent)
        {
            // If an object has both, its panel is the parent, because a panel clips and fades everything below its object.
            if (above.Get<WidgetPanel>() is { IsLive: true } panel) parentRect = panel;
            else if (above.Get<Widget>() is { IsLive: true } widget) parentRect = widget;
        }
        parentRect?.children.Add(this);
        InvalidateAlpha();
    }

    void LeaveParent()
    {
        parentRect?.children.Remove(this);
        parentRect = null;
    }

    /// <summary>Returns where a side has to be, in the space of the transform's parent. Without an anchor, it stays where it is.</summary>
    float EdgeOf(SideAnchor anchor, RectSide side, float currentEdge)
    {
        if (anchor.target == null) return currentEdge;
        var target = TargetRect(anchor);
        var isHorizontal = side is RectSide.Left or RectSide.Right;
        // The anchor is a fraction of the target's width or height (relative), plus an offset in UI units (absolute).
        return anchor.absolute + (isHorizontal
            ? target.X + target.Width * anchor.relative
            : target.Y + target.Height * anchor.relative);
    }

    /// <summary>Returns the rectangle of an anchor's target, converted to the space of this transform's parent.</summary>
    Rect TargetRect(SideAnchor anchor)
    {
        var target = anchor.target!;
        // A target without a size counts as a point.
        Rect rect = default;
        var targetToWorld = target.LocalToWorld;
        if (anchor.rect is { } other)
        {
            rect = other.localRect;
            if (anchor.bSafeArea && other.fillsScreen) rect = UIScreen.WithoutNotch(rect);
        }
        else if (target.Get<Camera>() is { Orthographic: true } camera)
        {
            rect = UIScreen.ViewOf(camera);
            if (anchor.bSafeArea) rect = UIScreen.WithoutNotch(rect);
            // The scale of a camera does not change what it shows, so leave it out.
            targetToWorld = Matrix.Place(target.Position, target.Rotation, Vector3.One);
        }
        var targetToParent = Transform.Parent is { } parent ? parent.WorldToLocal * targetToWorld : targetToWorld;
        var corner = targetToParent.Point(new(rect.X, rect.Y, 0f));
        var oppositeCorner = targetToParent.Point(new(rect.Right, rect.Top, 0f));
        return Rect.FromEdges(
            MathF.Min(corner.X, oppositeCorner.X), MathF.Min(corner.Y, oppositeCorner.Y),
            MathF.Max(corner.X, oppositeCorner.X), MathF.Max(corner.Y, oppositeCorner.Y));
    }

    /// <summary>
    /// Combines the versions of this rectangle and of its anchor targets. A changed result means that something has moved or was resized.
    /// </summary>
    long AnchorVersion()
    {
        long sum = Transform.Version + sizeVersion;
        sum = Add(sum, leftAnchor);
        sum = Add(sum, rightAnchor);
        sum = Add(sum, bottomAnchor);
        return Add(sum, topAnchor);

        static long Add(long sum, SideAnchor anchor)
        {
            // Multiply by 31 as in a hash code, so that different combinations of versions rarely have the same sum.
            if (anchor.target == null) return sum * 31;
            sum = sum * 31 + anchor.target!.Version;
            // A target that fills the screen, and the view of a camera, also change with the size of the screen.
            if (anchor.rect is { } rect) return sum * 31 + rect.sizeVersion + (rect.fillsScreen ? UIScreen.Version : 0);
            return anchor.target.Get<Camera>() is not null ? sum * 31 + UIScreen.Version : sum;
        }
    }
}
