namespace Trelm.Tests;

/// <summary>Simulates a finger on the screen. Positions are in pixels from the bottom left.</summary>
static class Finger
{
    /// <summary>Touches the screen, moves and leaves the screen, with one frame for each of these steps.</summary>
    public static void Drag(Vector2 from, Vector2 to, int id = 0)
    {
        Input.Feed(InputEvent.TouchDown(id, from));
        GameLoop.Step();
        Input.Feed(InputEvent.TouchMove(id, to));
        GameLoop.Step();
        Input.Feed(InputEvent.TouchUp(id, to));
        GameLoop.Step();
    }
}
