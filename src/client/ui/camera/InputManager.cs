namespace Trelm.UI;

/// <summary>Gives scripts the state of the touch screen, which they read in every frame.</summary>
[Exposed]
public static class InputManager
{
    /// <summary>Amount of zoom for each pixel by which the distance between two fingers changes.</summary>
    const float ZoomPerPixel = 0.001f;

    /// <summary>Returns the position of the first finger in pixels, or zero when no finger touches the screen.</summary>
    public static void GetTouchPosXY(out float x, out float y)
    {
        var position = GetTouchPos();
        x = position.X;
        y = position.Y;
    }

    /// <inheritdoc cref="GetTouchPosXY"/>
    public static Vector3 GetTouchPos() => Input.TouchCount > 0 ? new(Input.GetTouch(0).Position, 0f) : Vector3.Zero;

    /// <summary>Returns the point in the middle between the first two fingers, or zero for fewer fingers.</summary>
    public static Vector3 GetZoomFocus() =>
        Input.TouchCount < 2 ? Vector3.Zero : new((Input.GetTouch(0).Position + Input.GetTouch(1).Position) / 2f, 0f);

    /// <summary>
    /// Returns 0 for no finger, 1 when a finger has just touched the screen, 2 while it moves or rests, 3
    /// when it is lifted, and 4 for several fingers.
    /// </summary>
    public static int GetTouchState() => Input.TouchCount switch
    {
        0 => 0,
        1 => Input.GetTouch(0).Phase switch
        {
            TouchPhase.Began => 1,
            TouchPhase.Moved or TouchPhase.Stationary => 2,
            TouchPhase.Ended or TouchPhase.Canceled => 3,
            _ => 0,
        },
        _ => 4,
    };

    /// <summary>
    /// Returns how far the player has zoomed since the last frame: 0.001 for each pixel by which the first two fingers have moved apart,
    /// and -0.001 for each pixel by which they have moved together.
    /// </summary>
    public static float GetZoomAmount()
    {
        if (Input.TouchCount < 2) return 0f;
        Touch first = Input.GetTouch(0), second = Input.GetTouch(1);
        var previousDistance = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        var distance = Vector2.Distance(first.Position, second.Position);
        return (distance - previousDistance) * ZoomPerPixel;
    }
}
