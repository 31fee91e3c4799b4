namespace Trelm.UI;

/// <summary>
/// Lets the player scroll the content of a panel. The content moves, while the region of the panel stays in place on the screen.
/// </summary>
public sealed class ScrollArea : Component, IUIEventFuncRef
{
    public enum Movement { Horizontal, Vertical, Free }

    /// <summary>
    /// Strength of the spring that brings the content back. With a strength s, the share e^(-s) of the distance is left after one second.
    /// </summary>
    const float SpringStrength = 13f;

    /// <summary>
    /// How fast the content slows down after the finger has left it. With a friction f, the share e^(-f) of the speed is left after one
    /// second.
    /// </summary>
    const float Friction = 4f;

    /// <summary>
    /// How fast the measured speed of the finger drops while the finger rests on the content. With a friction f, the share e^(-f) of the
    /// speed is left after one second.
    /// </summary>
    const float RestFriction = 12f;

    /// <summary>Part of the finger's movement that the content follows when it is beyond its end.</summary>
    const float OverscrollShare = 0.35f;

    /// <summary>Distance for one notch of the mouse wheel, in UI units.</summary>
    const float WheelStep = 220f;

    /// <summary>Content counts as in place when it is closer to its final position than this, in UI units.</summary>
    const float Tolerance = 0.1f;

    public Movement movement = Movement.Vertical;

    /// <summary>Disables scrolling while all content fits into the region.</summary>
    public bool locksWhileContentFits = true;

    /// <summary>Moves the content back when it was dragged beyond its end.</summary>
    public bool correctsOvershoot = true;

    /// <summary>
    /// How fast the content keeps moving after the finger has left it, as a factor of the finger's speed. 0 stops it immediately.
    /// </summary>
    public float flickStrength = 1f;

    [NonSerialized] public Action? onDragStarted, onDragFinished;

    /// <summary>Speed at which the content keeps moving, in UI units per second.</summary>
    Vector2 momentum;

    /// <summary>Target position of the current spring movement, or null if there is none.</summary>
    Vector3? springTo;

    /// <summary>
    /// Strength of the current spring, as explained at <see cref="SpringStrength"/>. It is 0 while a finger holds the moving content in
    /// place.
    /// </summary>
    float springStrength;
    bool isPressed, isDragging;

    /// <summary>
    /// Size of the region at the last call of <see cref="CloseGapAtEnd"/>. When the region has another size, a gap may have appeared.
    /// </summary>
    Vector2 checkedRegionSize;

    /// <summary>The touch that moves the content, which is the one that began last. While it drags, other touches are ignored.</summary>
    WidgetTouch? activeFinger;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    public WidgetPanel panel => field ??= Object.GetOrAdd<WidgetPanel>();

    /// <summary>The bounds of the content in the panel's space.</summary>
    public Bounds bounds => extent ?? WidgetBounds.Relative(Transform, Transform);

    /// <summary>
    /// The bounds of the whole content, for lists that create only the cells in view. If it is null, the existing widgets are measured.
    /// </summary>
    [NonSerialized] public Bounds? extent;

    /// <summary>True when the player can scroll the content.</summary>
    public bool canMove => !locksWhileContentFits || !contentFits;

    /// <summary>True when all content fits into the region in the directions that can be scrolled.</summary>
    bool contentFits
    {
        get
        {
            var contentSize = bounds.Size;
            var regionSize = panel.clearSize;
            // The sizes of widgets are rounded to whole units, so ignore a difference of half a unit.
            var fitsWidth = movement == Movement.Vertical || contentSize.X <= regionSize.X + 0.5f;
            var fitsHeight = movement == Movement.Horizontal || contentSize.Y <= regionSize.Y + 0.5f;
            return fitsWidth && fitsHeight;
        }
    }

    /// <summary>
    /// True when content that was moved beyond its end has to come back. A long list sets <see cref="correctsOvershoot"/> only while it is
    /// near one of its ends, but a fast movement can pass the end within one frame. So for a long list this property is always true.
    /// </summary>
    bool mustCorrectOvershoot => correctsOvershoot || extent is not null;

    /// <summary>The final position of the content, which is the target of the spring movement if there is one.</summary>
    Vector3 finalPosition => springTo ?? Transform.LocalPosition;

    /// <summary>Moves the content. The region of the panel stays in place on the screen.</summary>
    public void MoveBy(Vector3 offset)
    {
        Transform.LocalPosition += offset;
        panel.regionOffset -= new Vector2(offset.X, offset.Y);
    }

    /// <summary>Moves the content to a position immediately and stops all movement.</summary>
    public void MoveTo(Vector3 localPosition)
    {
        springTo = null;
        momentum = Vector2.Zero;
        MoveBy(localPosition - Transform.LocalPosition);
    }

    /// <summary>Moves the content smoothly to a position. A greater strength makes it faster.</summary>
    public void StartSpring(Vector3 localPosition, float strength)
    {
        springTo = localPosition;
        springStrength = strength;
        momentum = Vector2.Zero;
    }

    /// <summary>
    /// Moves the content back if it is beyond its end, or would be after the current spring movement. Returns true in that case.
    /// </summary>
    /// <param name="instant">True to move the content at once, false to move it smoothly.</param>
    public bool CorrectOvershoot(bool instant)
    {
        var offset = OvershootCorrection(finalPosition - Transform.LocalPosition);
        if (offset.Length() < Tolerance) return false;
        // While a finger rests on the content, the spring gets no strength, so that the content waits. When the finger has left,
        // ContinueSpring restores the strength, and the content moves back.
        if (instant) MoveTo(finalPosition + offset);
        else StartSpring(finalPosition + offset, isPressed ? 0f : SpringStrength);
        return true;
    }

    /// <summary>
    /// Closes the gap that remains behind the end of the content when the content has become shorter or the region larger. Content that
    /// fits into the region moves to its beginning. Longer content moves until its end lies at the end of the region.
    /// </summary>
    public void CloseGapAtEnd()
    {
        var content = bounds;
        var region = panel.localRect;
        // Without content, the list is hidden, or was emptied and will be filled again. Keep its scroll position.
        if (content.Size == Vector3.Zero) return;
        var isRegionResized = region.Size != checkedRegionSize;
        checkedRegionSize = region.Size;
        // The region offset says how far the content would have to move to return to its beginning. A spring may still be moving the
        // content, so subtract the rest of this movement.
        var remainingMove = finalPosition - Transform.LocalPosition;
        var wayToBeginning = Along(new Vector3(panel.regionOffset, 0f) - remainingMove);
        var isAtBeginning = wayToBeginning.Length() < Tolerance;
        if (isAtBeginning) return;
        // The gap can remain if the content does not have to come back by itself, and the player can close the gap by scrolling.
        var mayKeepGap = !mustCorrectOvershoot && canMove;
        if (mayKeepGap) return;
        if (contentFits)
        {
            // Content that fits may be locked, so that the player cannot move it back to its beginning. So move it there now.
            MoveTo(finalPosition + wayToBeginning);
            return;
        }
        // Move smoothly only if the player can follow the movement:
        // the region has the same size as before, and still shows some of the content.
        var finalArea = new Rect(content.Min.X + remainingMove.X, content.Min.Y + remainingMove.Y, content.Size.X, content.Size.Y);
        var canFollow = !isRegionResized && region.Overlaps(finalArea);
        // This closes the gap, if there is one.
        CorrectOvershoot(instant: !canFollow);
    }

    /// <summary>Tells the area that a finger has touched the content, which stops its movement, or that the finger has left it.</summary>
    public void Press(bool pressed)
    {
        // The finger that touched the content last moves it. Ignore other fingers when they leave, and all of them during a drag.
        var isOtherFinger = activeFinger != WidgetEvents.activeTouch;
        if (isOtherFinger && (isDragging || !pressed)) return;
        if (!pressed)
        {
            EndTouch();
            return;
        }
        isPressed = true;
        activeFinger = WidgetEvents.activeTouch;
        // Stop the content. If a spring was moving it to a target, the target is kept, and the strength 0 only pauses the movement. When
        // the finger has left without dragging, ContinueSpring() restores the strength.
        momentum = Vector2.Zero;
        springStrength = 0f;
    }

    /// <summary>Moves the content with the finger that touched it last.</summary>
    /// <param name="delta">Movement of the finger in screen pixels.</param>
    public void Drag(Vector2 delta)
    {
        var isActiveFinger = isPressed && activeFinger == WidgetEvents.activeTouch;
        if (!Enabled || !isActiveFinger || !canMove) return;
        // The touch has stopped a spring movement by setting its strength to 0. The finger moves the content now, so end this movement.
        if (springStrength == 0f) springTo = null;
        if (!isDragging)
        {
            isDragging = true;
            onDragStarted?.Invoke();
        }
        var offset = Along(new Vector3(delta, 0f) * UnitsPerPixel());
        if (Clock.UnscaledDelta > 0f)
        {
            // Mix the speed with that of the frames before, because the movement in a single frame varies strongly.
            const float shareOfNewSpeed = 0.67f;
            var speed = new Vector2(offset.X, offset.Y) / Clock.UnscaledDelta;
            momentum = Vector2.Lerp(momentum, speed * flickStrength, shareOfNewSpeed);
        }
        // Beyond its end, the content follows the finger only by a part of the distance, as if on a rubber band.
        if (mustCorrectOvershoot && OvershootCorrection().Length() > Tolerance) offset *= OverscrollShare;
        MoveBy(offset);
    }

    /// <summary>Scrolls the content with the mouse wheel.</summary>
    public void Scroll(float notches)
    {
        if (!Enabled || !canMove) return;
        springTo = null;
        // Turning the wheel away from the player is positive and scrolls back, so the content moves to the right, or down.
        var isHorizontal = movement == Movement.Horizontal;
        MoveBy(isHorizontal ? new(notches * WheelStep, 0f, 0f) : new(0f, -notches * WheelStep, 0f));
        if (mustCorrectOvershoot) CorrectOvershoot(instant: true);
    }

    /// <summary>Continues the movement of the content, and closes a gap that has appeared because the region was resized.</summary>
    protected override void OnLateFrame()
    {
        // When the touched object was destroyed, Press(false) is never called. So check whether the touch has ended.
        if (isPressed && activeFinger is { pressed: null }) EndTouch();
        if (panel.GetShownSize() != checkedRegionSize) CloseGapAtEnd();
        if (springTo is { } target) ContinueSpring(target, Clock.UnscaledDelta);
        else if (momentum != Vector2.Zero) ContinueFlick(Clock.UnscaledDelta);
    }

    protected override void OnDisabled()
    {
        var wasDragging = isDragging;
        isPressed = isDragging = false;
        momentum = checkedRegionSize = Vector2.Zero;
        if (wasDragging) onDragFinished?.Invoke();
    }

    protected override void OnRelease() => this.DisposeAllEventFuncRef();

    /// <summary>Moves the content towards the target of the spring. It slows down on the way.</summary>
    void ContinueSpring(Vector3 target, float seconds)
    {
        // The strength is 0 because a finger has held the moving content in place. The finger has left it, so continue the movement.
        if (!isPressed && springStrength == 0f) springStrength = SpringStrength;
        var remaining = target - Transform.LocalPosition;
        var remainingAfterwards = remaining * MathF.Exp(-springStrength * seconds);
        // The distance shrinks more and more slowly and never becomes 0, so skip its last half unit.
        if (remainingAfterwards.Length() < 0.5f) MoveTo(target);
        else MoveBy(remaining - remainingAfterwards);
    }

    /// <summary>Keeps the content moving after the finger has left it, until it is slow or has passed its end.</summary>
    void ContinueFlick(float seconds)
    {
        // While a finger rests on the content, the speed drops faster, so that the content stays where the finger leaves it.
        momentum *= MathF.Exp(-(isPressed ? RestFriction : Friction) * seconds);
        if (isPressed) return;
        MoveBy(new(momentum * seconds, 0f));
        // In UI units per second. Without this limit, the content would creep on for a long time.
        const float slowestSpeed = 5f;
        if (momentum.Length() < slowestSpeed) momentum = Vector2.Zero;
        // If the content has passed its end, CorrectOvershoot lets it move back and returns true. So the flick is over then, too.
        else if (mustCorrectOvershoot && CorrectOvershoot(instant: false)) momentum = Vector2.Zero;
    }

    /// <summary>Ends the touch. Content that was dragged beyond its end moves back.</summary>
    void EndTouch()
    {
        isPressed = false;
        if (!isDragging) return;
        isDragging = false;
        if (mustCorrectOvershoot) CorrectOvershoot(instant: false);
        onDragFinished?.Invoke();
    }

    /// <summary>Returns how far the content has to move to come back from beyond its end, or zero if it is not beyond it.</summary>
    /// <param name="move">Movement that is still to come, such as the rest of a spring movement.</param>
    Vector3 OvershootCorrection(Vector3 move = default)
    {
        var content = bounds;
        // The list was emptied and will be filled again. Keep its scroll position.
        if (content.Size == Vector3.Zero) return default;
        // A list (LongList) that fits into the region returns to its beginning, because the player may not be able to scroll it there.
        var isList = extent is not null;
        if (isList && contentFits) return Along(new Vector3(panel.regionOffset, 0f) - move);
        var min = content.Min + move;
        var max = content.Max + move;
        return Along(panel.OffsetToFit(new(min.X, min.Y), new(max.X, max.Y)));
    }

    /// <summary>Keeps only the directions of an offset in which the content can be scrolled.</summary>
    Vector3 Along(Vector3 offset) => movement switch
    {
        Movement.Horizontal => new(offset.X, 0f, 0f),
        Movement.Vertical => new(0f, offset.Y, 0f),
        _ => offset with { Z = 0f },
    };

    /// <summary>Returns the number of UI units per screen pixel.</summary>
    float UnitsPerPixel() => Object.GetAbove<ScreenRoot>() is { } root ? root.shownHeight / UIScreen.Size.Y : 1f;
}
