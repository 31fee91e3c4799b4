namespace Trelm.Engine;

/// <summary>Simulates a pinch while the mouse wheel turns: two fingers that move apart or together, with the mouse between them.</summary>
sealed class WheelPinch
{
    const float StartSpread = 0.15f, LeastSpread = 0.02f, NotchFactor = 1.15f, Pause = 0.25f;

    Vector2 center;
    float spread;
    double lastTurn;
    bool isDown;

    public WheelPinch() => GameLoop.Add(FramePhase.Pinch, () =>
    {
        if (isDown && Clock.PreciseRealTime - lastTurn > Pause) End();
    });

    public void Turn(Vector2 point, float notches)
    {
        lastTurn = Clock.PreciseRealTime;
        if (!isDown)
        {
            isDown = true;
            center = point;
            spread = Screen.Height * StartSpread;
            Input.Feed(InputEvent.TouchDown(0, center - Half));
            Input.Feed(InputEvent.TouchDown(1, center + Half));
        }
        spread = MathF.Max(Screen.Height * LeastSpread, spread * MathF.Pow(NotchFactor, notches));
        Input.Feed(InputEvent.TouchMove(0, center - Half));
        Input.Feed(InputEvent.TouchMove(1, center + Half));
    }

    public void End()
    {
        if (!isDown) return;
        isDown = false;
        // Cancel the touches instead of ending them. Fingers that hardly moved would otherwise click on something beside the mouse.
        Input.Feed(InputEvent.TouchCancel(0));
        Input.Feed(InputEvent.TouchCancel(1));
    }

    Vector2 Half => new(spread * 0.5f, 0f);
}
