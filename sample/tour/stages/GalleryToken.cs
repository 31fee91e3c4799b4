using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>A piece that can be dragged to another <see cref="GallerySlot"/>. When released, it glides to its slot.</summary>
sealed class GalleryToken : Component
{
    /// <summary>How fast the piece glides. In a frame of t seconds, it covers the remaining way times t times this value.</summary>
    const float GlideSpeed = 14f;

    /// <summary>Position to which the piece glides when it is released.</summary>
    Vector3 home;

    /// <summary>True while the piece is dragged.</summary>
    bool isHeld;

    /// <summary>Makes the piece glide to another position, given in the space of its parent.</summary>
    public void MoveTo(Vector3 place) => home = place;

    protected override void OnCreated() => home = Transform.LocalPosition;

    protected override void OnLateFrame()
    {
        if (isHeld) return;
        var share = MathF.Min(1f, Clock.Delta * GlideSpeed);
        Transform.LocalPosition = Vector3.Lerp(Transform.LocalPosition, home, share);
    }

    void OnDragStart() => SetHeld(true);
    void OnDragEnd() => SetHeld(false);

    void OnDrag(Vector2 delta)
    {
        var touch = WidgetEvents.activeTouch!;
        if (WidgetEvents.TryGetPoint(Transform.Parent!, touch.pos, out var point)) Transform.LocalPosition = point;
    }

    /// <summary>Begins or ends the drag.</summary>
    void SetHeld(bool held)
    {
        isHeld = held;
        // Disable the collider while the piece is dragged. Otherwise the piece would cover the slot below it, which would miss the drop.
        Get<BoxCollider>()!.Enabled = !held;
    }
}
