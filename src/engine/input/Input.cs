namespace Trelm.Engine;

/// <summary>
/// The touches, keys and typed text of the current frame. They come from the window, or from tests through <see cref="Feed"/>.
/// </summary>
public static class Input
{
    sealed class Finger
    {
        public int Id;
        public TouchPhase Phase;
        public Vector2 Position, Before;
    }

    static readonly List<Finger> fingers = [];
    static readonly List<InputEvent> waiting = [], early = [];
    static readonly HashSet<Key> down = [], wentDown = [];
    static readonly List<Key> pressed = [], released = [];

    /// <summary>
    /// True when a key that edits text went down in this frame, such as Backspace, an arrow, or any key together with Control.
    /// </summary>
    static bool edits;

    static Input()
    {
        GameLoop.Add(FramePhase.Input, TakeIn);
        App.RunEnded += Forget;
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

    /// <summary>Position of the mouse, also while no button is down. Null before the mouse has moved.</summary>
    public static Vector2? Pointer { get; private set; }

    /// <summary>Notches that the mouse wheel was turned in this frame. Turning it away from the user is positive.</summary>
    public static float ScrollWheel { get; private set; }

    /// <summary>Keys that went down in this frame, in their order. A key that is held repeats.</summary>
    public static IReadOnlyList<Key> PressedKeys => pressed;

    /// <summary>True when the back key went down in this frame. On a desktop, this is Escape.</summary>
    public static bool BackPressed => WasPressed(Key.Escape);

    public static Touch GetTouch(int index)
    {
        var finger = fingers[index];
        return new(finger.Id, finger.Phase, finger.Position, finger.Position - finger.Before);
    }

    /// <summary>
    /// True when the key was down during any part of this frame. A quick user may have released Control already in the frame that sees the
    /// other key of a shortcut.
    /// </summary>
    public static bool IsDown(Key key) => down.Contains(key) || pressed.Contains(key) || released.Contains(key);

    /// <summary>True in the frame in which the key went down. The repeats of a held key do not count.</summary>
    public static bool WasPressed(Key key) => wentDown.Contains(key);

    public static bool WasReleased(Key key) => released.Contains(key);

    /// <summary>Consumes a key press: <see cref="WasPressed"/> returns false for this key during the rest of the frame.</summary>
    public static void Take(Key key) => wentDown.Remove(key);

    /// <summary>Consumes a touch: this finger is no longer listed until it touches the screen again.</summary>
    public static void Take(Touch touch) => fingers.RemoveAll(finger => finger.Id == touch.Id);

    /// <summary>Queues an input event, which takes effect in the next frame.</summary>
    public static void Feed(in InputEvent happened) => waiting.Add(happened);

    /// <summary>Cancels all touches and releases all keys, because a window without the focus does not learn how they end.</summary>
    public static void Release()
    {
        foreach (var finger in fingers) Feed(InputEvent.TouchCancel(finger.Id));
        foreach (var key in down) Feed(InputEvent.KeyUp(key));
    }

    static void Forget()
    {
        waiting.Clear();
        fingers.Clear();
        down.Clear();
        Pointer = null;
        TakeIn();
    }

    static void TakeIn()
    {
        ScrollWheel = 0f;
        pressed.Clear();
        wentDown.Clear();
        released.Clear();
        edits = false;
        fingers.RemoveAll(static finger => finger.Phase is TouchPhase.Ended or TouchPhase.Canceled);
        foreach (var finger in fingers)
        {
            finger.Before = finger.Position;
            finger.Phase = TouchPhase.Stationary;
        }
        early.Clear();
        for (var i = 0; i < waiting.Count; i++)
        {
            var happened = waiting[i];
            try
            {
                if (!Take(happened)) early.Add(happened);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        waiting.Clear();
        waiting.AddRange(early);
    }

    /// <summary>
    /// Applies an event to the current frame. Returns false when it has to wait for the next one: a finger can only be in one phase per
    /// frame, so that everybody sees a quick tap both begin and end.
    /// </summary>
    static bool Take(in InputEvent happened)
    {
        if (FollowsEdit(happened.What)) return false;
        switch (happened.What)
        {
            case InputEvent.Kind.TouchDown or InputEvent.Kind.TouchMove or InputEvent.Kind.TouchUp or InputEvent.Kind.TouchCancel: return TakeTouch(happened);
            case InputEvent.Kind.KeyDown:
                if (down.Add(happened.Key)) wentDown.Add(happened.Key);
                pressed.Add(happened.Key);
                edits |= happened.Key is >= Key.Return and <= Key.Tab or >= Key.Insert and <= Key.Down || down.Contains(Key.Control);
                break;
            case InputEvent.Kind.KeyUp:
                if (down.Remove(happened.Key)) released.Add(happened.Key);
                break;
            case InputEvent.Kind.Pointer: Pointer = happened.Position; break;
            case InputEvent.Kind.Scroll: ScrollWheel += happened.Position.Y; break;
            case InputEvent.Kind.Text: TextEntered?.Invoke(happened.Characters); break;
            case InputEvent.Kind.Composition: TextComposed?.Invoke(happened.Characters, happened.Id); break;
        }
        return true;
    }

    /// <summary>
    /// True when an event has to wait because an editing key went down before it in this frame. A text field receives all text of a frame
    /// before it looks at the keys. To keep the order, text that follows an editing key waits for the next frame, and so do all keys after
    /// this text.
    /// </summary>
    static bool FollowsEdit(InputEvent.Kind what) => what switch
    {
        InputEvent.Kind.Text or InputEvent.Kind.Composition => edits,
        InputEvent.Kind.KeyDown or InputEvent.Kind.KeyUp => edits && early.Exists(static other => other.What >= InputEvent.Kind.Text),
        _ => false,
    };

    static bool TakeTouch(in InputEvent happened)
    {
        var id = happened.Id;
        foreach (var other in early)
            if (other.Id == id && other.What <= InputEvent.Kind.TouchCancel) return false;
        var finger = fingers.Find(finger => finger.Id == id);
        if (happened.What == InputEvent.Kind.TouchDown)
        {
            if (finger is not null) return finger.Phase is not (TouchPhase.Ended or TouchPhase.Canceled);
            fingers.Add(new() { Id = id, Phase = TouchPhase.Began, Position = happened.Position, Before = happened.Position });
            return true;
        }
        if (finger is null) return true;
        if (finger.Phase == TouchPhase.Began) return false;
        if (happened.What != InputEvent.Kind.TouchCancel) finger.Position = happened.Position;
        finger.Phase = happened.What switch
        {
            InputEvent.Kind.TouchUp => TouchPhase.Ended,
            InputEvent.Kind.TouchCancel => TouchPhase.Canceled,
            _ => finger.Position == finger.Before ? TouchPhase.Stationary : TouchPhase.Moved,
        };
        return true;
    }
}
