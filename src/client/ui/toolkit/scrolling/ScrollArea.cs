namespace Trelm.UI;

/// <summary>Lets the content of its panel be dragged behind the panel's region.</summary>
public sealed class ScrollArea : Component, IUIEventFuncRef
{
    public enum Movement { Horizontal, Vertical, Free }

    const float SpringStrength = 13f, Friction = 4f, RestFriction = 12f, OverscrollShare = 0.35f, WheelStep = 220f;

    public Movement movement = Movement.Vertical;

    /// <summary>Content that fits into the region stays where it is.</summary>
    public bool lockedIfFits = true;

    /// <summary>Springs back when content was dragged too far.</summary>
    public bool bringsBack = true;

    /// <summary>How much of a flick goes on after the finger has left; 0 stops at once.</summary>
    public float flickStrength = 1f;

    [NonSerialized] public Action? onDragStarted, onDragFinished;

    /// <summary>UI pixels a second that the content still moves.</summary>
    Vector2 momentum;

    Vector3? springTo;

    /// <summary>0 while a finger holds up what was on its way when it came down.</summary>
    float springStrength;
    bool isPressed, isDragging;

    /// <summary>Of the region when its content was last seen to leave no gap.</summary>
    Vector2 settledSize;

    /// <summary>The last that came down; while it drags, others don't count.</summary>
    WidgetTouch? finger;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    public WidgetPanel panel => field ??= Object.GetOrAdd<WidgetPanel>();

    /// <summary>The content in the panel's space.</summary>
    public Bounds bounds => extent ?? WidgetBounds.Relative(Transform, Transform);

    /// <summary>All of the content, where only the part in view exists; null measures what is there.</summary>
    [NonSerialized] public Bounds? extent;

    public bool canMove => !lockedIfFits || !fits;

    /// <summary>The region has room for all of the content.</summary>
    bool fits
    {
        get
        {
            var (content, room) = (bounds.Size, panel.clearSize);
            return (movement == Movement.Vertical || content.X <= room.X + 0.5f) && (movement == Movement.Horizontal || content.Y <= room.Y + 0.5f);
        }
    }

    /// <summary>A long list brings back only near its ends, but one frame may lead from far before an end to far behind it.</summary>
    bool hasEnds => bringsBack || extent is not null;

    /// <summary>Where the content is, or will be once it has sprung there.</summary>
    Vector3 goal => springTo ?? Transform.LocalPosition;

    /// <summary>Moves the content; the region stays where it is on the screen.</summary>
    public void MoveBy(Vector3 offset)
    {
        Transform.LocalPosition += offset;
        panel.regionOffset -= new Vector2(offset.X, offset.Y);
    }

    /// <summary>Is there at once, and rests there.</summary>
    public void MoveTo(Vector3 localPosition)
    {
        (springTo, momentum) = (null, Vector2.Zero);
        MoveBy(localPosition - Transform.LocalPosition);
    }

    /// <summary>Glides to a place; greater strengths are faster.</summary>
    public void StartSpring(Vector3 localPosition, float strength)
    {
        springTo = localPosition;
        springStrength = strength;
        momentum = Vector2.Zero;
    }

    /// <summary>Brings content back that was moved too far, or is on its way there; true when it was.</summary>
    public bool BringBack(bool instant)
    {
        var offset = Overshoot(goal - Transform.LocalPosition);
        if (offset.Length() < 0.1f) return false;
        if (instant) MoveTo(goal + offset);
        else StartSpring(goal + offset, isPressed ? 0f : SpringStrength);
        return true;
    }

    /// <summary>Content that has become shorter, or a region that has grown, leaves no room behind the end.</summary>
    public void CloseGap()
    {
        var (content, region) = (bounds, panel.localRect);
        // a list that is hidden, or emptied before it is filled anew, keeps its place
        if (content.Size == Vector3.Zero) return;
        var isNew = region.Size != settledSize;
        settledSize = region.Size;
        var move = goal - Transform.LocalPosition;
        var way = Along(new Vector3(panel.regionOffset, 0f) - move);
        // what may be dragged anywhere stays there
        if (way.Length() < 0.1f || !hasEnds && canMove) return;
        // nobody could pull what fits back to its beginning
        if (fits) MoveTo(goal + way);
        // it glides only where its reader can follow
        else BringBack(instant: isNew || !region.Overlaps(new(content.Min.X + move.X, content.Min.Y + move.Y, content.Size.X, content.Size.Y)));
    }

    public void Press(bool pressed)
    {
        if (finger != WidgetEvents.activeTouch && (isDragging || !pressed)) return;
        if (!pressed) LetGo();
        else (isPressed, finger, momentum, springStrength) = (true, WidgetEvents.activeTouch, Vector2.Zero, 0f);
    }

    /// <param name="delta">How far the finger moved, in pixels of the screen.</param>
    public void Drag(Vector2 delta)
    {
        if (!Enabled || !isPressed || finger != WidgetEvents.activeTouch || !canMove) return;
        if (springStrength == 0f) springTo = null;
        if (!isDragging)
        {
            isDragging = true;
            onDragStarted?.Invoke();
        }
        var offset = Along(new Vector3(delta, 0f) * UnitsPerPixel());
        if (Clock.UnscaledDelta > 0f)
            momentum = Vector2.Lerp(momentum, new Vector2(offset.X, offset.Y) / Clock.UnscaledDelta * flickStrength, 0.67f);
        // beyond its end the content follows as if on a rubber band
        if (hasEnds && Overshoot().Length() > 0.1f) offset *= OverscrollShare;
        MoveBy(offset);
    }

    public void Scroll(float notches)
    {
        if (!Enabled || !canMove) return;
        springTo = null;
        MoveBy(movement == Movement.Horizontal ? new(notches * WheelStep, 0f, 0f) : new(0f, -notches * WheelStep, 0f));
        if (hasEnds) BringBack(instant: true);
    }

    protected override void OnLateFrame()
    {
        // with what lay under the finger gone, nobody says that the finger is, too
        if (isPressed && finger is { pressed: null }) LetGo();
        if (panel.GetShownSize() != settledSize) CloseGap();
        var seconds = Clock.UnscaledDelta;
        if (springTo is { } place)
        {
            // a tap doesn't end it
            if (!isPressed && springStrength == 0f) springStrength = SpringStrength;
            var way = place - Transform.LocalPosition;
            var rest = way * MathF.Exp(-springStrength * seconds);
            if (rest.Length() < 0.5f) MoveTo(place);
            else MoveBy(way - rest);
            return;
        }
        if (momentum == Vector2.Zero) return;
        // a finger that rests on the content takes the speed out of it
        momentum *= MathF.Exp(-(isPressed ? RestFriction : Friction) * seconds);
        if (isPressed) return;
        MoveBy(new(momentum * seconds, 0f));
        if (momentum.Length() < 5f || hasEnds && BringBack(instant: false)) momentum = Vector2.Zero;
    }

    protected override void OnDisabled()
    {
        var wasDragging = isDragging;
        isPressed = isDragging = false;
        momentum = settledSize = Vector2.Zero;
        if (wasDragging) onDragFinished?.Invoke();
    }

    void LetGo()
    {
        isPressed = false;
        if (!isDragging) return;
        isDragging = false;
        if (hasEnds) BringBack(instant: false);
        onDragFinished?.Invoke();
    }

    /// <param name="move">How far the content is still to go.</param>
    Vector3 Overshoot(Vector3 move = default)
    {
        var content = bounds;
        // a list that is emptied before it is filled anew keeps its place
        if (content.Size == Vector3.Zero) return default;
        // a long list that fits is locked at its beginning, and could never be pulled back there
        if (extent is not null && fits) return Along(new Vector3(panel.regionOffset, 0f) - move);
        Vector3 min = content.Min + move, max = content.Max + move;
        return Along(panel.OffsetToFit(new(min.X, min.Y), new(max.X, max.Y)));
    }

    Vector3 Along(Vector3 offset) => movement switch
    {
        Movement.Horizontal => new(offset.X, 0f, 0f),
        Movement.Vertical => new(0f, offset.Y, 0f),
        _ => offset with { Z = 0f },
    };

    float UnitsPerPixel() => Object.GetAbove<ScreenRoot>() is { } root ? root.shownHeight / UIScreen.Size.Y : 1f;
}
