using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>
/// Keeps the signs of neighbouring troops from covering each other. The sign of the selected troop stays in its place, then those of the
/// player's own troops, and all others make room.
/// </summary>
sealed class TroopSignSpacing
{
    /// <summary>Space between two signs, in pixels of the signs.</summary>
    const float Gap = 4f;

    /// <summary>How far beside a sign a touch still selects it, in pixels of the sign.</summary>
    const float Reach = 14f;

    /// <summary>
    /// Speed at which a sign moves to its new position: the share of the remaining way that it covers in a hundredth of a second.
    /// </summary>
    const float Haste = 0.2f;

    /// <summary>Extra distance between two signs that are side by side, so that they do not overlap through a rounding error.</summary>
    const float Clear = 0.01f;

    static readonly Vector2[] ways = [new(0f, 1f), new(0f, -1f), new(1f, 0f), new(-1f, 0f)];

    readonly List<Widget> keptClear = [];
    readonly List<TroopHeadBarRoot> signs = [];

    /// <summary>
    /// Rectangles of the screen that are occupied by signs in their final position, or by widgets that must not be covered.
    /// </summary>
    readonly List<Rect> taken = [];

    /// <summary>Counts the frames to select the sign that is measured next: one sign per frame, in turn.</summary>
    int measured;

    public void KeepClear(Widget widget)
    {
        // A widget that comes from a pool may still be in the list from its last use.
        if (!keptClear.Contains(widget)) keptClear.Add(widget);
    }

    /// <summary>Moves signs apart that would cover each other. Called once per frame.</summary>
    public void Arrange(AdvancedList<TroopHeadBarRoot> all, Camera camera)
    {
        signs.Clear();
        taken.Clear();
        foreach (var sign in all)
            if (sign is { IsShown: true }) signs.Add(sign);
        if (signs.Count == 0) return;
        signs[++measured % signs.Count].Measure();
        signs.Sort(static (a, b) => a.Rank != b.Rank ? a.Rank.CompareTo(b.Rank) : a.Order.CompareTo(b.Order));
        TakeKeptClear(camera);
        var part = 1f - MathF.Pow(1f - Haste, Clock.UnscaledDelta * 100f);
        Vector3 right = camera.Transform.Right, up = camera.Transform.Up;
        foreach (var sign in signs)
        {
            var shift = Vector2.Zero;
            if (See(camera, sign.Place, sign.Room, out var scale) is { } room)
            {
                shift = FindRoom(room, sign.Shift.GetValueOrDefault() * scale);
                taken.Add(room with { X = room.X + shift.X, Y = room.Y + shift.Y });
            }
            shift /= scale;
            // A sign that has just appeared takes its position at once. All others move there gradually.
            sign.MoveAside(sign.Shift is { } before ? Vector2.Lerp(before, shift, part) : shift, right, up);
        }
    }

    /// <summary>Returns the sign at a point of the screen, otherwise one close to it, or null when there is none.</summary>
    public TroopHeadBarRoot? FindAt(Vector2 finger, Camera camera) => FindAt(finger, camera, 0f) ?? FindAt(finger, camera, Reach);

    public bool IsMeant(Vector2 finger, Camera camera, Widget widget) =>
        widget.IsLive && IsNear(finger, camera, widget.Transform.Position, widget.localRect, Reach);

    TroopHeadBarRoot? FindAt(Vector2 finger, Camera camera, float reach) =>
        signs.Find(sign => sign.IsShown && IsNear(finger, camera, sign.Position, sign.Room, reach));

    static bool IsNear(Vector2 finger, Camera camera, Vector3 place, Rect room, float reach) =>
        See(camera, place, new(room.X - reach, room.Y - reach, room.Width + 2f * reach, room.Height + 2f * reach), out _) is { } seen && seen.Contains(finger);

    void TakeKeptClear(Camera camera)
    {
        keptClear.RemoveAll(static widget => !widget.IsAlive());
        foreach (var widget in keptClear)
            if (widget.IsLive && See(camera, widget.Transform.Position, widget.localRect, out _) is { } room) taken.Add(room);
    }

    /// <summary>Computes the rectangle of the screen that a sign or widget covers. Returns null when it is out of view.</summary>
    /// <param name="room">Rectangle of the sign or widget in pixels of the signs, relative to its position.</param>
    /// <param name="scale">Number of screen pixels per world unit, at the distance of the position from the camera.</param>
    static Rect? See(Camera camera, Vector3 place, in Rect room, out float scale)
    {
        var (seen, screen) = (camera.WorldToScreen(place), camera.Area);
        scale = screen.Height / (2f * MathF.Max(seen.Z, camera.Near) * MathF.Tan(camera.FieldOfView * 0.5f * Maths.DegToRad));
        var pixel = TroopHeadBarRoot.PixelSize * scale;
        Rect covered = new(seen.X + (room.X - Gap) * pixel, seen.Y + (room.Y - Gap) * pixel, (room.Width + Gap) * pixel, (room.Height + Gap) * pixel);
        return seen.Z > camera.Near && covered.Overlaps(screen) ? covered : null;
    }

    /// <summary>
    /// Finds the shift that moves a sign clear of all occupied rectangles. The shortest shift is preferred, but one that is only a little
    /// longer wins when it is close to the present shift. This keeps signs from jumping between two places.
    /// </summary>
    Vector2 FindRoom(in Rect room, Vector2 before)
    {
        var (best, least) = (Vector2.Zero, float.MaxValue);
        foreach (var way in ways)
        {
            var shift = Leave(room, way);
            if (shift == Vector2.Zero) return shift;
            var length = shift.Length() + Vector2.Distance(shift, before) * 0.5f;
            if (length < least) (best, least) = (shift, length);
        }
        return best;
    }

    /// <summary>Computes how far a sign has to move in one direction to be clear of all occupied rectangles.</summary>
    Vector2 Leave(Rect room, Vector2 way)
    {
        var (x, y) = (room.X, room.Y);
        for (var i = 0; i < taken.Count; i++)
        {
            var other = taken[i];
            if (!room.Overlaps(other)) continue;
            if (way.X != 0f) room.X = way.X > 0f ? other.Right : other.X - room.Width - Clear;
            else room.Y = way.Y > 0f ? other.Top : other.Y - room.Height - Clear;
            // In its new position the sign may cover a rectangle that was checked before, so start again with the first one.
            i = -1;
        }
        return new(room.X - x, room.Y - y);
    }
}
