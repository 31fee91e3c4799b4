using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>A piece that follows the finger and glides back to its slot.</summary>
sealed class GalleryToken : Component
{
    const float GlideSpeed = 14f;

    Vector3 home;
    bool isHeld;

    /// <summary>Where it rests, in its parent's space.</summary>
    public void MoveTo(Vector3 place) => home = place;

    protected override void OnCreated() => home = Transform.LocalPosition;

    protected override void OnLateFrame()
    {
        if (!isHeld) Transform.LocalPosition = Vector3.Lerp(Transform.LocalPosition, home, MathF.Min(1f, Clock.Delta * GlideSpeed));
    }

    // what lies under the piece is to be hit, not the piece itself
    void OnDragStart() => Hold(true);
    void OnDragEnd() => Hold(false);

    void OnDrag(Vector2 delta)
    {
        if (WidgetEvents.TryGetPoint(Transform.Parent!, WidgetEvents.activeTouch!.pos, out var point)) Transform.LocalPosition = point;
    }

    void Hold(bool held)
    {
        isHeld = held;
        Get<BoxCollider>()!.Enabled = !held;
    }
}
