using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>Keeps the signs of close troops from covering each other: the chosen one stays over its troop, then the player's own, and the others make room.</summary>
sealed class TroopSignSpacing
{
    /// <summary>Between two signs, in pixels of theirs.</summary>
    const float Gap = 4f;

    /// <summary>So many pixels beside a sign a finger still means it.</summary>
    const float Reach = 14f;

    /// <summary>How fast a sign goes to its new place: the part of the way in a hundredth of a second.</summary>
    const float Haste = 0.2f;

    /// <summary>Sets off rounding: side by side is clear of each other.</summary>
    const float Clear = 0.01f;

    static readonly Vector2[] ways = [new(0f, 1f), new(0f, -1f), new(1f, 0f), new(-1f, 0f)];

    readonly List<Widget> keptClear = [];
    readonly List<TroopHeadBarRoot> signs = [];

    /// <summary>Where nobody else can stand, on the screen.</summary>
    readonly List<Rect> taken = [];

    /// <summary>The sign whose size is looked at in this frame.</summary>
    int measured;

    public void KeepClear(Widget widget)
    {
        // one from a pool may be there already
        if (!keptClear.Contains(widget)) keptClear.Add(widget);
    }

    /// <summary>Once a frame.</summary>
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
            // one that has just appeared comes from nowhere
            sign.MoveAside(sign.Shift is { } before ? Vector2.Lerp(before, shift, part) : shift, right, up);
        }
    }

    /// <summary>Null where there is no sign.</summary>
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

    /// <summary>What something covers on the screen; null out of view.</summary>
    /// <param name="room">In pixels of the signs, around its place.</param>
    /// <param name="scale">Pixels of the screen to a unit of the world, as far away as it is.</param>
    static Rect? See(Camera camera, Vector3 place, in Rect room, out float scale)
    {
        var (seen, screen) = (camera.WorldToScreen(place), camera.Area);
        scale = screen.Height / (2f * MathF.Max(seen.Z, camera.Near) * MathF.Tan(camera.FieldOfView * 0.5f * Maths.DegToRad));
        var pixel = TroopHeadBarRoot.PixelSize * scale;
        Rect covered = new(seen.X + (room.X - Gap) * pixel, seen.Y + (room.Y - Gap) * pixel, (room.Width + Gap) * pixel, (room.Height + Gap) * pixel);
        return seen.Z > camera.Near && covered.Overlaps(screen) ? covered : null;
    }

    /// <summary>The shortest way out of all others, or one that is hardly longer and leads where the sign is already.</summary>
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

    /// <summary>How far a sign has to go in a direction until it covers no other.</summary>
    Vector2 Leave(Rect room, Vector2 way)
    {
        var (x, y) = (room.X, room.Y);
        for (var i = 0; i < taken.Count; i++)
        {
            var other = taken[i];
            if (!room.Overlaps(other)) continue;
            if (way.X != 0f) room.X = way.X > 0f ? other.Right : other.X - room.Width - Clear;
            else room.Y = way.Y > 0f ? other.Top : other.Y - room.Height - Clear;
            // it may now cover one that it was clear of
            i = -1;
        }
        return new(room.X - x, room.Y - y);
    }
}
