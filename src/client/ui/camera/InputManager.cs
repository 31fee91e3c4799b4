namespace Trelm.UI;

/// <summary>What the fingers do, in numbers that scripts ask for every frame.</summary>
[Exposed]
public static class InputManager
{
    /// <summary>The share of a pinch's way, in pixels, by which scripts zoom.</summary>
    const float ZoomPerPixel = 0.001f;

    public static void GetTouchPosXY(out float x, out float y)
    {
        var at = GetTouchPos();
        (x, y) = (at.X, at.Y);
    }

    public static Vector3 GetTouchPos() => Input.TouchCount > 0 ? new(Input.GetTouch(0).Position, 0f) : Vector3.Zero;

    /// <summary>The middle between the first two fingers.</summary>
    public static Vector3 GetZoomFocus() =>
        Input.TouchCount < 2 ? Vector3.Zero : new((Input.GetTouch(0).Position + Input.GetTouch(1).Position) / 2f, 0f);

    /// <summary>0 no finger, 1 one has come, 2 it moves or rests, 3 it goes, 4 several fingers.</summary>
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

    /// <summary>How far the first two fingers have spread since the last frame.</summary>
    public static float GetZoomAmount()
    {
        if (Input.TouchCount < 2) return 0f;
        Touch first = Input.GetTouch(0), second = Input.GetTouch(1);
        var before = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        return (Vector2.Distance(first.Position, second.Position) - before) * ZoomPerPixel;
    }
}
