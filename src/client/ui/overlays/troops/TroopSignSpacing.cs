using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>
/// Keeps the signs of neighbouring troops from covering each other. The sign of the selected troop stays in its place, then those of the
/// player's own troops, and all others make room.
/// </summary>
sealed class TroopSignSpacing
{
    /// <summary>Space between two signs, in UI units. <see cref="TroopHeadBarRoot.PixelSize"/> is the length of a UI unit.</summary>
    const float Gap = 4f;

    /// <summary>How far beside a sign a touch still selects it, in UI units.</summary>
    const float TouchMargin = 14f;

    /// <summary>
    /// Speed at which a sign moves to its new position: the share of the remaining way that it covers in a hundredth of a second.
    /// </summary>
    const float MoveRate = 0.2f;

    /// <summary>
    /// Small gap that a sign keeps when it moves to the left of another sign or below it. Without the gap, a rounding error could make the
    /// signs overlap.
    /// </summary>
    const float RoundingMargin = 0.01f;

    /// <summary>The directions in which a sign can make room.</summary>
    static readonly Vector2[] directions = [new(0f, 1f), new(0f, -1f), new(1f, 0f), new(-1f, 0f)];

    /// <summary>Widgets that signs must not cover.</summary>
    readonly List<Widget> keptClear = [];

    /// <summary>The visible signs. Each sign makes room for those before it in the list.</summary>
    readonly List<TroopHeadBarRoot> signs = [];

    /// <summary>
    /// Rectangles of the screen that are occupied by signs in their final position, or by widgets that must not be covered.
    /// </summary>
    readonly List<Rect> occupied = [];

    /// <summary>Counts the frames to select the sign that is measured next: one sign per frame, in turn.</summary>
    int measuredIndex;

    /// <summary>Keeps signs from covering a widget, until the widget is destroyed.</summary>
    public void KeepClear(Widget widget)
    {
        // A widget that comes from a pool may still be in the list from its last use.
        if (!keptClear.Contains(widget)) keptClear.Add(widget);
    }

    /// <summary>Moves signs apart that would cover each other. Called once per frame.</summary>
    public void Arrange(AdvancedList<TroopHeadBarRoot> all, Camera camera)
    {
        signs.Clear();
        occupied.Clear();
        foreach (var sign in all)
            if (sign is { IsShown: true }) signs.Add(sign);
        if (signs.Count == 0) return;
        // PERF: Measuring a sign visits all its widgets, so only one sign is measured in each frame.
        measuredIndex++;
        signs[measuredIndex % signs.Count].Measure();
        signs.Sort(static (a, b) => a.Rank != b.Rank ? a.Rank.CompareTo(b.Rank) : a.Order.CompareTo(b.Order));
        OccupyKeptClear(camera);
        // MoveRate is the share of the way in a hundredth of a second. The exponent is the length of the frame in this unit, so the speed
        // of the signs does not depend on the frame rate.
        var moveShare = 1f - MathF.Pow(1f - MoveRate, Clock.UnscaledDelta * 100f);
        Vector3 right = camera.Transform.Right, up = camera.Transform.Up;
        // Each sign makes room for the signs before it in the list and for the widgets that must not be covered, but not for later signs.
        foreach (var sign in signs)
        {
            // In world units. A sign that is out of view needs no shift.
            var shift = Vector2.Zero;
            if (ProjectToScreen(camera, sign.UnshiftedPosition, sign.Area, out var pixelsPerWorldUnit) is { } area)
            {
                var presentShift = sign.Shift.GetValueOrDefault() * pixelsPerWorldUnit;
                var shiftInPixels = FindFreeShift(area, presentShift);
                occupied.Add(area with { X = area.X + shiftInPixels.X, Y = area.Y + shiftInPixels.Y });
                shift = shiftInPixels / pixelsPerWorldUnit;
            }
            // A sign that has just appeared takes its position at once. All others move to theirs gradually.
            if (sign.Shift is { } previousShift) shift = Vector2.Lerp(previousShift, shift, moveShare);
            sign.MoveAside(shift, right, up);
        }
    }

    /// <summary>Returns the sign at a point of the screen, otherwise one close to it, or null when there is none.</summary>
    public TroopHeadBarRoot? FindAt(Vector2 finger, Camera camera) =>
        FindAt(finger, camera, 0f) ?? FindAt(finger, camera, TouchMargin);

    /// <summary>Returns true when a point of the screen is on or close to a widget.</summary>
    public bool IsMeant(Vector2 finger, Camera camera, Widget widget) =>
        widget.IsLive && IsNear(finger, camera, widget.Transform.Position, widget.localRect, TouchMargin);

    /// <summary>Returns the first sign that is at most this many UI units away from a point of the screen, or null.</summary>
    TroopHeadBarRoot? FindAt(Vector2 finger, Camera camera, float margin) =>
        signs.Find(sign => sign.IsShown && IsNear(finger, camera, sign.Position, sign.Area, margin));

    /// <summary>Returns true when a point of the screen lies on an area in the world, or at most a margin beside it.</summary>
    /// <param name="area">
    /// Rectangle relative to the position, in UI units like those of the signs. <see cref="TroopHeadBarRoot.PixelSize"/> converts them to
    /// world units.
    /// </param>
    /// <param name="margin">The margin in UI units.</param>
    static bool IsNear(Vector2 finger, Camera camera, Vector3 position, Rect area, float margin)
    {
        Rect touchArea = new(area.X - margin, area.Y - margin, area.Width + 2f * margin, area.Height + 2f * margin);
        return ProjectToScreen(camera, position, touchArea, out _) is { } screenArea && screenArea.Contains(finger);
    }

    /// <summary>Adds the widgets that must not be covered to the occupied rectangles.</summary>
    void OccupyKeptClear(Camera camera)
    {
        keptClear.RemoveAll(static widget => !widget.IsAlive());
        foreach (var widget in keptClear)
        {
            // An inactive widget stays in the list, because it may appear again.
            if (!widget.IsLive) continue;
            if (ProjectToScreen(camera, widget.Transform.Position, widget.localRect, out _) is { } area) occupied.Add(area);
        }
    }

    /// <summary>Computes the rectangle of the screen that a sign or widget covers. Returns null when it is out of view.</summary>
    /// <param name="area">
    /// Rectangle of the sign or widget, relative to its position. It is given in UI units, which are
    /// <see cref="TroopHeadBarRoot.PixelSize"/> world units long.
    /// </param>
    /// <param name="scale">Number of screen pixels per world unit, at the distance of the position from the camera.</param>
    static Rect? ProjectToScreen(Camera camera, Vector3 position, in Rect area, out float scale)
    {
        var screenPosition = camera.WorldToScreen(position);
        var screen = camera.Area;
        var distance = MathF.Max(screenPosition.Z, camera.Near);
        // At this distance, the picture shows 2 * distance * tan(half of the field of view) world units from its bottom to its top.
        scale = screen.Height / (2f * distance * MathF.Tan(camera.FieldOfView * 0.5f * Maths.DegToRad));
        var screenPixelsPerUnit = TroopHeadBarRoot.PixelSize * scale;
        // The rectangle includes a gap on the left and below, so that there is one gap between two signs.
        Rect covered = new(
            screenPosition.X + (area.X - Gap) * screenPixelsPerUnit,
            screenPosition.Y + (area.Y - Gap) * screenPixelsPerUnit,
            (area.Width + Gap) * screenPixelsPerUnit,
            (area.Height + Gap) * screenPixelsPerUnit);
        var isInView = screenPosition.Z > camera.Near && covered.Overlaps(screen);
        return isInView ? covered : null;
    }

    /// <summary>
    /// Finds the shift that moves a sign clear of all occupied rectangles. The shortest shift is preferred, but one that is only a little
    /// longer wins when it is close to the current shift. This keeps signs from jumping between two places.
    /// </summary>
    Vector2 FindFreeShift(in Rect area, Vector2 presentShift)
    {
        var bestShift = Vector2.Zero;
        var leastCost = float.MaxValue;
        foreach (var direction in directions)
        {
            var shift = FindFreeShiftTowards(direction, area);
            // The sign covers nothing, so it can stay in its place.
            if (shift == Vector2.Zero) return shift;
            // Prefer a short shift that is close to the current one, so that the sign does not jump between two places that are about as
            // good. The distance from the current shift counts half as much as the length.
            var cost = shift.Length() + Vector2.Distance(shift, presentShift) * 0.5f;
            if (cost < leastCost)
            {
                bestShift = shift;
                leastCost = cost;
            }
        }
        return bestShift;
    }

    /// <summary>Computes how far a sign has to move in one direction to be clear of all occupied rectangles.</summary>
    Vector2 FindFreeShiftTowards(Vector2 direction, Rect area)
    {
        var startX = area.X;
        var startY = area.Y;
        for (var i = 0; i < occupied.Count; i++)
        {
            var other = occupied[i];
            if (!area.Overlaps(other)) continue;
            // To the right and up, the sign begins exactly at the edge of the other rectangle. To the left and down, it must end there. Its
            // end is its position plus its size, which may be rounded to a value beyond the edge, so keep a small margin.
            if (direction.X > 0f) area.X = other.Right;
            else if (direction.X < 0f) area.X = other.X - area.Width - RoundingMargin;
            else if (direction.Y > 0f) area.Y = other.Top;
            else area.Y = other.Y - area.Height - RoundingMargin;
            // In its new position the sign may cover a rectangle that was checked before, so start again with the first one.
            i = -1;
        }
        return new(area.X - startX, area.Y - startY);
    }
}
