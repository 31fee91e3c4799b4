namespace Trelm.Engine;

/// <summary>Touches, keys and typed text of this frame, wherever they come from.</summary>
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

    /// <summary>A key of this frame changes what is typed, or where.</summary>
    static bool edits;

    static Input()
    {
        GameLoop.Add(FramePhase.Input, TakeIn);
        App.RunEnded += Forget;
    }

    /// <summary>A piece of text was typed.</summary>
    public static event Action<string>? TextEntered;

    /// <summary>The input method shows unfinished text, with the cursor at a place in it; empty when it is done.</summary>
    public static event Action<string, int>? TextComposed;

    /// <summary>A finger is still listed in the frame in which it leaves.</summary>
    public static int TouchCount => fingers.Count;

    /// <summary>Where the mouse is, also without a button; null before it has moved.</summary>
    public static Vector2? Pointer { get; private set; }

    /// <summary>Notches the wheel was turned in this frame, away from the person is positive.</summary>
    public static float ScrollWheel { get; private set; }

    /// <summary>Keys that went down in this frame, repeats included, in their order.</summary>
    public static IReadOnlyList<Key> PressedKeys => pressed;

    /// <summary>The back key, which is Escape on a desktop.</summary>
    public static bool BackPressed => WasPressed(Key.Escape);

    public static Touch GetTouch(int index)
    {
        var finger = fingers[index];
        return new(finger.Id, finger.Phase, finger.Position, finger.Position - finger.Before);
    }

    /// <summary>Held, if only for a part of this frame: quick hands let go of Control before the frame that sees the other key.</summary>
    public static bool IsDown(Key key) => down.Contains(key) || pressed.Contains(key) || released.Contains(key);

    /// <summary>Went down in this frame; a key that is held does so once.</summary>
    public static bool WasPressed(Key key) => wentDown.Contains(key);

    public static bool WasReleased(Key key) => released.Contains(key);

    /// <summary>Keeps a key that went down in this frame from everybody who looks later.</summary>
    public static void Take(Key key) => wentDown.Remove(key);

    /// <summary>Keeps a finger from everybody who looks later, until it comes down again.</summary>
    public static void Take(Touch touch) => fingers.RemoveAll(finger => finger.Id == touch.Id);

    /// <summary>Hands in what has happened; it counts from the next frame on.</summary>
    public static void Feed(in InputEvent happened) => waiting.Add(happened);

    /// <summary>Ends all touches and lets go of all keys, for a window that lost the focus.</summary>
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

    /// <summary>False for what has to wait: a finger shows one phase a frame, so that a quick tap is seen to begin and to end.</summary>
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

    /// <summary>Who is typed to hears the texts of a frame before he looks at its keys: what was typed behind a key that edits waits, with all keys behind it.</summary>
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
