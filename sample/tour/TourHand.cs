using SDL;

namespace Trelm.Sample.Tour;

/// <summary>
/// Simulates the touches, clicks and keys of a player. Points are fractions of the screen, measured from the bottom left.
/// </summary>
static class TourHand
{
    /// <summary>Duration of a drag in seconds.</summary>
    const float DragTime = 0.4f;

    /// <summary>Seconds between the end of a touch and the next step of the tour. In this time, the game can react to the touch.</summary>
    const float ReactionTime = 0.1f;

    /// <summary>
    /// Clicks by sending an event of the window system. This way the tour also notices when the game no longer reacts to real clicks.
    /// </summary>
    public static IEnumerator<Wait> Tap(Vector2 point)
    {
        Click(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, point);
        yield return Wait.Seconds(0.1f);
        Click(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, point);
        yield return Wait.Seconds(ReactionTime);
    }

    /// <summary>Moves one or more fingers at the same time, each from its first point to its second.</summary>
    public static IEnumerator<Wait> Drag(params (Vector2 From, Vector2 To)[] fingers)
    {
        for (var i = 0; i < fingers.Length; i++) Input.Feed(InputEvent.TouchDown(i, Pixels(fingers[i].From)));
        for (var time = 0f; time < DragTime; time += Clock.UnscaledDelta)
        {
            yield return Wait.Frame;
            for (var i = 0; i < fingers.Length; i++)
            {
                var point = Vector2.Lerp(fingers[i].From, fingers[i].To, time / DragTime);
                Input.Feed(InputEvent.TouchMove(i, Pixels(point)));
            }
        }
        for (var i = 0; i < fingers.Length; i++) Input.Feed(InputEvent.TouchUp(i, Pixels(fingers[i].To)));
        yield return Wait.Seconds(ReactionTime);
    }

    /// <summary>Presses and releases a key.</summary>
    public static IEnumerator<Wait> Press(Key key)
    {
        Input.Feed(InputEvent.KeyDown(key));
        yield return Wait.Seconds(0.1f);
        Input.Feed(InputEvent.KeyUp(key));
        yield return Wait.Frame;
    }

    /// <summary>Returns the point on the screen where the middle of an object appears, or null when no camera shows it.</summary>
    public static Vector2? Find(GameObject target)
    {
        var middle = target.Get<BoxCollider>() is { } box ? target.Transform.ToWorldPoint(box.Center) : target.Transform.Position;

        // Cameras that draw later cover the pictures of earlier ones, so begin with the last.
        for (var i = Camera.All.Count - 1; i >= 0; i--)
        {
            var camera = Camera.All[i];
            var drawsToScreen = camera.Target is null;
            var drawsLayer = (camera.CullingMask & 1 << target.Layer) != 0;
            if (!drawsToScreen || !drawsLayer) continue;

            var point = camera.WorldToViewport(middle);
            var isInPicture = point is { X: >= 0f and <= 1f, Y: >= 0f and <= 1f, Z: > 0f };
            if (!isInPicture) continue;
            var viewport = camera.Viewport;
            return new Vector2(viewport.X + point.X * viewport.Width, viewport.Y + point.Y * viewport.Height);
        }
        return null;
    }

    /// <summary>Sends an event of the left mouse button to the window.</summary>
    static unsafe void Click(SDL_EventType type, Vector2 point)
    {
        // The window system measures y from the top.
        var position = Pixels(point with { Y = 1f - point.Y }) / Window.Main!.PixelDensity;
        SDL_Event click = new()
        {
            button = new() { type = type, button = (byte)SDLButton.SDL_BUTTON_LEFT, x = position.X, y = position.Y },
        };
        SDL3.SDL_PushEvent(&click);
    }

    /// <summary>Converts a point from fractions of the screen to pixels.</summary>
    static Vector2 Pixels(Vector2 point) => point * new Vector2(Screen.Width, Screen.Height);
}
