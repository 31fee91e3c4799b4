namespace Trelm.Tests;

/// <summary>Touches the screen in tests, a frame for each step; places are pixels from the bottom left.</summary>
static class Finger
{
    public static void Drag(Vector2 from, Vector2 to)
    {
        Input.Feed(InputEvent.TouchDown(0, from));
        GameLoop.Step();
        Input.Feed(InputEvent.TouchMove(0, to));
        GameLoop.Step();
        Input.Feed(InputEvent.TouchUp(0, to));
        GameLoop.Step();
    }
}
