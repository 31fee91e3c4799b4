namespace Trelm.UI;

/// <summary>A rectangle of the UI: the base of widgets and panels, with anchors and an alpha that its parents dim.</summary>
public abstract partial class AnchoredRect : Component
{
    public SideAnchor leftAnchor = new(), rightAnchor = new(), bottomAnchor = new(), topAnchor = new();

    /// <summary>The rectangles right below this one.</summary>
    public readonly UIRectList children = new();

    internal int idxInRectList = -1;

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

    /// <summary>Forgets what the anchors saw last, after one was changed by hand.</summary>
    public void RefreshAnchors()
    {
        anchoredTo = -1;
        Anchors.Track(this);
    }

    /// <summary>Places the rectangle when something that it holds on to has moved.</summary>
    internal void FollowAnchors()
    {
        if (updatingAnchors) return;
        Follow(leftAnchor);
        Follow(rightAnchor);
        Follow(bottomAnchor);
        Follow(topAnchor);
        if (anchoredTo != Signature()) UpdateAnchors();

        // a target that is anchored itself goes first
        void Follow(SideAnchor point)
        {
            if (point.target == null || point.target!.Get<AnchoredRect>() is not { isAnchored: true } rect) return;
            updatingAnchors = true;
            rect.FollowAnchors();
            updatingAnchors = false;
        }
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
        Anchors.Track(this);
    }

    protected override void OnDisabled()
    {
        Anchors.Forget(this);
        Unlink();
    }

    protected override void OnParentChanged()
    {
        if (!IsLive) return;
        Relink();
        anchoredTo = -1;
    }

    /// <summary>Looks for the rectangle above again.</summary>
    internal void Relink()
    {
        Unlink();
        Link();
    }

    void Link()
    {
        parentRect = null;
        for (var above = Transform.Parent; above is not null && parentRect is null; above = above.Parent) parentRect = above.Get<AnchoredRect>();
        parentRect?.children.Add(this);
        InvalidateAlpha();
    }

    void Unlink()
    {
        parentRect?.children.Remove(this);
        parentRect = null;
    }

    float Edge(SideAnchor point, RectSide side, float free)
    {
        if (point.target == null) return free;
        var target = TargetRect(point);
        return point.absolute + (side is RectSide.Left or RectSide.Right
            ? target.X + target.Width * point.relative
            : target.Y + target.Height * point.relative);
    }

    /// <summary>The target's rectangle in the space of this transform's parent.</summary>
    Rect TargetRect(SideAnchor point)
    {
        var target = point.target!;
        Rect rect = default;
        var space = target.LocalToWorld;
        if (target.Get<AnchoredRect>() is { } other) rect = other.localRect;
        else if (target.Get<Camera>() is { Orthographic: true } camera)
        {
            rect = UIScreen.ViewOf(camera, point.bSafeArea);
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

        static long Mix(long sum, SideAnchor point)
        {
            if (point.target == null) return sum * 31;
            sum = sum * 31 + point.target!.Version;
            if (point.target.Get<AnchoredRect>() is { } rect) return sum * 31 + rect.sizeVersion + (rect.fillsScreen ? UIScreen.Version : 0);
            return point.target.Get<Camera>() is not null ? sum * 31 + UIScreen.Version : sum;
        }
    }
}
