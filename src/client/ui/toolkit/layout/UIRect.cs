using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>A rectangle of the UI: the base of widgets and panels, with anchors and an alpha that its parents dim.</summary>
public abstract partial class UIRect : Component
{
    public AnchorPoint leftAnchor = new(), rightAnchor = new(), bottomAnchor = new(), topAnchor = new();

    /// <summary>The rectangles right below this one.</summary>
    public readonly UIRectList children = new();

    internal int idxInRectList = -1;

    UIRect? parentRect;
    float finalAlpha = -1f;
    long anchoredTo = -1;
    bool updatingAnchors;

    /// <summary>Its own alpha, 0 to 1.</summary>
    public abstract float alpha { get; set; }

    /// <summary>The rectangle in its own space, y up.</summary>
    public abstract Rect localRect { get; }

    /// <summary>The nearest rectangle above; null at the top.</summary>
    public UIRect? parent => parentRect;

    public bool isAnchored => leftAnchor.target != null || rightAnchor.target != null || bottomAnchor.target != null || topAnchor.target != null;

    /// <summary>Grows whenever the rectangle takes another size, for those anchored to it.</summary>
    internal int sizeVersion { get; private protected set; }

    /// <summary>Is always as large as the screen.</summary>
    internal virtual bool fillsScreen => false;

    /// <summary>Alpha times that of everything above.</summary>
    public float CalculateFinalAlpha()
    {
        if (finalAlpha < 0f) finalAlpha = parentRect is null ? alpha : alpha * parentRect.CalculateFinalAlpha();
        return finalAlpha;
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
            Edge(leftAnchor, UIRectSide.Left, at.X + place.X * scale.X),
            Edge(rightAnchor, UIRectSide.Right, at.X + place.Right * scale.X),
            Edge(bottomAnchor, UIRectSide.Bottom, at.Y + place.Y * scale.Y),
            Edge(topAnchor, UIRectSide.Top, at.Y + place.Top * scale.Y));
        anchoredTo = Signature();
        updatingAnchors = false;
    }

    /// <summary>Forgets what the anchors saw last, after one was changed by hand.</summary>
    public void ResetAnchors()
    {
        anchoredTo = -1;
        UIAnchors.Track(this);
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
        void Follow(AnchorPoint point)
        {
            if (point.target == null || point.target!.Get<UIRect>() is not { isAnchored: true } rect) return;
            updatingAnchors = true;
            rect.FollowAnchors();
            updatingAnchors = false;
        }
    }

    /// <summary>Tells everything below that its final alpha is to be worked out again.</summary>
    protected void InvalidateAlpha()
    {
        finalAlpha = -1f;
        OnAlphaChanged();
        for (var i = 0; i < children.Count; i++) children[i]!.InvalidateAlpha();
    }

    protected virtual void OnAlphaChanged() { }

    protected override void OnEnabled()
    {
        Link();
        UIAnchors.Track(this);
    }

    protected override void OnDisabled()
    {
        UIAnchors.Forget(this);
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
        for (var above = Transform.Parent; above is not null && parentRect is null; above = above.Parent) parentRect = above.Get<UIRect>();
        parentRect?.children.Add(this);
        InvalidateAlpha();
    }

    void Unlink()
    {
        parentRect?.children.Remove(this);
        parentRect = null;
    }

    float Edge(AnchorPoint point, UIRectSide side, float free)
    {
        if (point.target == null) return free;
        var target = TargetRect(point);
        return point.absolute + (side is UIRectSide.Left or UIRectSide.Right
            ? target.X + target.Width * point.relative
            : target.Y + target.Height * point.relative);
    }

    /// <summary>The target's rectangle in the space of this transform's parent.</summary>
    Rect TargetRect(AnchorPoint point)
    {
        var target = point.target!;
        Rect rect = default;
        var space = target.LocalToWorld;
        if (target.Get<UIRect>() is { } other) rect = other.localRect;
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

        static long Mix(long sum, AnchorPoint point)
        {
            if (point.target == null) return sum * 31;
            sum = sum * 31 + point.target!.Version;
            if (point.target.Get<UIRect>() is { } rect) return sum * 31 + rect.sizeVersion + (rect.fillsScreen ? UIScreen.Version : 0);
            return point.target.Get<Camera>() is not null ? sum * 31 + UIScreen.Version : sum;
        }
    }
}
