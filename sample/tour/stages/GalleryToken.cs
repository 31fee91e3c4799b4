using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>A piece that can be dragged to another <see cref="GallerySlot"/>. When released, it glides to its slot.</summary>
sealed class GalleryToken : Component
{
    const float GlideSpeed = 14f;

    Vector3 home;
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

    // The piece's collider is off while the piece is dragged. Otherwise the piece would cover the slot below it, which would miss the drop.
    void OnDragStart() => Hold(true);
    void OnDragEnd() => Hold(false);

    void OnDrag(Vector2 delta)
    {
        var touch = WidgetEvents.activeTouch!;
        if (WidgetEvents.TryGetPoint(Transform.Parent!, touch.pos, out var point)) Transform.LocalPosition = point;
    }

    void Hold(bool held)
    {
        isHeld = held;
        Get<BoxCollider>()!.Enabled = !held;
    }
}
