namespace Trelm.Engine;

/// <summary>
/// The touches, keys and typed text of the current frame. They come from the window, or from tests through <see cref="Feed"/>.
/// </summary>
public static class Input
{
    /// <summary>A finger on the screen, or the mouse with its left button down. Positions are in pixels from the bottom left.</summary>
    sealed class Finger
    {
        public int Id;
        public TouchPhase Phase;
        public Vector2 Position, PreviousPosition;
    }

    static readonly List<Finger> fingers = [];

    /// <summary>Events that take effect in the next frame.</summary>
    static readonly List<InputEvent> queuedEvents = [];

    /// <summary>Events of the current frame that have to wait for the next one.</summary>
    static readonly List<InputEvent> postponedEvents = [];

    /// <summary>Keys that are down.</summary>
    static readonly HashSet<Key> heldKeys = [];

    /// <summary>Keys that went down in this frame, without repeats and without those that were consumed.</summary>
    static readonly HashSet<Key> newKeys = [];

    /// <summary>Keys that went down in this frame, with the repeats of held keys.</summary>
    static readonly List<Key> pressedKeys = [];

    /// <summary>Keys that were released in this frame.</summary>
    static readonly List<Key> releasedKeys = [];

    /// <summary>
    /// True when a key that edits text went down in this frame, such as Backspace, an arrow, or any key together with Control.
    /// </summary>
    static bool hasEditingKey;

    static Input()
    {
        GameLoop.Add(FramePhase.Input, BeginFrame);
        App.RunEnded += Reset;
    }

    /// <summary>Raised when text was typed.</summary>
    public static event Action<string>? TextEntered;

    /// <summary>
    /// Raised when the input method shows unfinished text, with the position of the cursor in it. The text is empty when the input method
    /// is done.
    /// </summary>
    public static event Action<string, int>? TextComposed;

    /// <summary>Number of fingers on the screen. A finger still counts in the frame in which it leaves.</summary>
    public static int TouchCount => fingers.Count;

    /// <summary>
    /// Position of the mouse in pixels from the bottom left, also while no button is down. Null before the mouse has moved.
    /// </summary>
    public static Vector2? Pointer { get; private set; }

    /// <summary>Notches that the mouse wheel was turned in this frame. Turning it away from the user is positive.</summary>
    public static float ScrollWheel { get; private set; }

    /// <summary>Keys that went down in this frame, in their order. A key that is held repeats.</summary>
    public static IReadOnlyList<Key> PressedKeys => pressedKeys;

    /// <summary>True when the back key went down in this frame. On a desktop, this is Escape.</summary>
    public static bool BackPressed => WasPressed(Key.Escape);

    /// <summary>Returns a finger on the screen. The index goes from 0 up to, but not including, <see cref="TouchCount"/>.</summary>
    public static Touch GetTouch(int index)
    {
        var finger = fingers[index];
        return new(finger.Id, finger.Phase, finger.Position, finger.Position - finger.PreviousPosition);
    }

    /// <summary>
    /// Returns true when the key was down during any part of this frame, even if it was already released. Otherwise a shortcut that is
    /// pressed quickly would not be recognised, because Control and the other key are not down at the end of the frame.
    /// </summary>
    public static bool IsDown(Key key) => heldKeys.Contains(key) || pressedKeys.Contains(key) || releasedKeys.Contains(key);

    /// <summary>Returns true in the frame in which the key went down. The repeats of a held key do not count.</summary>
    public static bool WasPressed(Key key) => newKeys.Contains(key);

    /// <summary>Returns true in the frame in which the key was released.</summary>
    public static bool WasReleased(Key key) => releasedKeys.Contains(key);

    /// <summary>Consumes a key press: <see cref="WasPressed"/> returns false for this key during the rest of the frame.</summary>
    public static void Consume(Key key) => newKeys.Remove(key);

    /// <summary>Consumes a touch: this finger is no longer listed until it touches the screen again.</summary>
    public static void Consume(Touch touch) => fingers.RemoveAll(finger => finger.Id == touch.Id);

    /// <summary>Queues an input event, which takes effect in the next frame.</summary>
    public static void Feed(in InputEvent happened) => queuedEvents.Add(happened);

    /// <summary>Cancels all touches and releases all keys, because a window without the focus does not learn how they end.</summary>
    public static void Release()
    {
        foreach (var finger in fingers) Feed(InputEvent.TouchCancel(finger.Id));
        foreach (var key in heldKeys) Feed(InputEvent.KeyUp(key));
    }

    /// <summary>Removes all touches, keys and events, so that the next run of the game starts without them.</summary>
    static void Reset()
    {
        queuedEvents.Clear();
        fingers.Clear();
        heldKeys.Clear();
        Pointer = null;
        BeginFrame();
    }

    /// <summary>Ends what lasts for one frame only, and then applies the events that were queued since the last frame.</summary>
    static void BeginFrame()
    {
        ScrollWheel = 0f;
        pressedKeys.Clear();
        newKeys.Clear();
        releasedKeys.Clear();
        hasEditingKey = false;
        fingers.RemoveAll(static finger => finger.Phase is TouchPhase.Ended or TouchPhase.Canceled);
        foreach (var finger in fingers)
        {
            finger.PreviousPosition = finger.Position;
            finger.Phase = TouchPhase.Stationary;
        }
        postponedEvents.Clear();
        for (var i = 0; i < queuedEvents.Count; i++)
        {
            var inputEvent = queuedEvents[i];
            try
            {
                if (!Apply(inputEvent)) postponedEvents.Add(inputEvent);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        queuedEvents.Clear();
        queuedEvents.AddRange(postponedEvents);
    }

    /// <summary>
    /// Applies an event to the current frame. Returns false when the event has to wait for the next frame. For example, a touch cannot
    /// begin and end in the same frame, because the game would then miss one of both. Text that was typed after an editing key waits until
    /// the key has changed the text.
    /// </summary>
    static bool Apply(in InputEvent inputEvent)
    {
        if (HasToWaitForEdit(inputEvent)) return false;
        if (inputEvent.IsTouch) return ApplyTouch(inputEvent);
        switch (inputEvent.What)
        {
            case InputEvent.Kind.KeyDown:
                // The event repeats while a key is held. Only its first event makes the key a new one, but text fields use all of them.
                if (heldKeys.Add(inputEvent.Key)) newKeys.Add(inputEvent.Key);
                pressedKeys.Add(inputEvent.Key);
                // Together with Control, any key may edit a text, for example X to cut it.
                if (IsEditingKey(inputEvent.Key) || heldKeys.Contains(Key.Control)) hasEditingKey = true;
                break;
            case InputEvent.Kind.KeyUp:
                if (heldKeys.Remove(inputEvent.Key)) releasedKeys.Add(inputEvent.Key);
                break;
            case InputEvent.Kind.Pointer: Pointer = inputEvent.Position; break;
            case InputEvent.Kind.Scroll: ScrollWheel += inputEvent.Notches; break;
            case InputEvent.Kind.Text: TextEntered?.Invoke(inputEvent.Characters); break;
            case InputEvent.Kind.Composition: TextComposed?.Invoke(inputEvent.Characters, inputEvent.Cursor); break;
        }
        return true;
    }

    /// <summary>Returns true for a key that changes a text, ends the input or moves the cursor.</summary>
    static bool IsEditingKey(Key key) => key is (>= Key.Return and <= Key.Tab) or (>= Key.Insert and <= Key.Down);

    /// <summary>
    /// Returns true when an event has to wait for the next frame because an editing key went down before. In each frame, a text field first
    /// adds the typed text and then applies the keys. So text that was typed after Backspace has to wait, or Backspace would delete it.
    /// Keys that follow this text have to wait as well.
    /// </summary>
    static bool HasToWaitForEdit(in InputEvent inputEvent)
    {
        if (!hasEditingKey) return false;
        if (inputEvent.IsText) return true;
        return inputEvent.IsKey && postponedEvents.Exists(static other => other.IsText);
    }

    /// <summary>Applies a touch event to its finger. Returns false when the event has to wait for the next frame.</summary>
    static bool ApplyTouch(in InputEvent touchEvent)
    {
        // Keep the order of the events of a finger: once one of them waits, all that follow wait too.
        var id = touchEvent.Id;
        foreach (var other in postponedEvents)
            if (other.Id == id && other.IsTouch) return false;

        var finger = fingers.Find(finger => finger.Id == id);
        if (touchEvent.What == InputEvent.Kind.TouchDown)
        {
            if (finger is null)
            {
                var position = touchEvent.Position;
                fingers.Add(new() { Id = id, Phase = TouchPhase.Began, Position = position, PreviousPosition = position });
                return true;
            }
            // A finger that has just left is listed until the next frame, so its new touch has to wait. If the finger is still down, the
            // event means nothing new.
            var hasLeft = finger.Phase is TouchPhase.Ended or TouchPhase.Canceled;
            return !hasLeft;
        }
        // Consume removes a touch from the list. Ignore the remaining events of its finger.
        if (finger is null) return true;
        // A new touch stays in its first phase for a whole frame.
        if (finger.Phase == TouchPhase.Began) return false;
        if (touchEvent.What != InputEvent.Kind.TouchCancel) finger.Position = touchEvent.Position;
        finger.Phase = touchEvent.What switch
        {
            InputEvent.Kind.TouchUp => TouchPhase.Ended,
            InputEvent.Kind.TouchCancel => TouchPhase.Canceled,
            _ => finger.Position == finger.PreviousPosition ? TouchPhase.Stationary : TouchPhase.Moved,
        };
        return true;
    }
}
