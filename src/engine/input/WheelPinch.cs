namespace Trelm.Engine;

/// <summary>Simulates a pinch while the mouse wheel turns: two fingers that move apart or together, with the mouse between them.</summary>
sealed class WheelPinch
{
    /// <summary>Distance between the simulated fingers when they touch the screen, as a share of its height.</summary>
    const float StartDistance = 0.15f;

    /// <summary>Smallest distance between the simulated fingers, as a share of the screen height.</summary>
    const float LeastDistance = 0.02f;

    /// <summary>Factor by which one notch of the wheel changes the distance between the simulated fingers.</summary>
    const float NotchFactor = 1.15f;

    /// <summary>Seconds after the last turn of the wheel until the simulated fingers leave the screen.</summary>
    const float EndDelay = 0.25f;

    /// <summary>Position of the mouse at the start of the pinch, in the middle between the simulated fingers.</summary>
    Vector2 center;

    /// <summary>Distance between the simulated fingers in pixels.</summary>
    float distance;

    /// <summary>Real time in seconds at which the wheel was last turned.</summary>
    double lastTurn;

    /// <summary>True while the simulated fingers touch the screen.</summary>
    bool isDown;

    public WheelPinch() => GameLoop.Add(FramePhase.Pinch, () =>
    {
        if (isDown && Clock.PreciseRealTime - lastTurn > EndDelay) End();
    });

    /// <summary>
    /// Moves the simulated fingers apart, or together for negative notches. At the start of a pinch, they touch the screen first.
    /// </summary>
    /// <param name="point">Position of the mouse in pixels from the bottom left.</param>
    public void Turn(Vector2 point, float notches)
    {
        lastTurn = Clock.PreciseRealTime;
        if (!isDown)
        {
            isDown = true;
            center = point;
            distance = Screen.Height * StartDistance;
            Input.Feed(InputEvent.TouchDown(0, center - HalfDistance));
            Input.Feed(InputEvent.TouchDown(1, center + HalfDistance));
        }
        distance = MathF.Max(Screen.Height * LeastDistance, distance * MathF.Pow(NotchFactor, notches));
        Input.Feed(InputEvent.TouchMove(0, center - HalfDistance));
        Input.Feed(InputEvent.TouchMove(1, center + HalfDistance));
    }

    /// <summary>Takes the simulated fingers off the screen.</summary>
    public void End()
    {
        if (!isDown) return;
        isDown = false;
        // Cancel the touches instead of ending them. Otherwise, simulated fingers that hardly moved would click on what is under them.
        Input.Feed(InputEvent.TouchCancel(0));
        Input.Feed(InputEvent.TouchCancel(1));
    }

    Vector2 HalfDistance => new(distance * 0.5f, 0f);
}
