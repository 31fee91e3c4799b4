namespace Trelm.Tests;

/// <summary>Touches the screen in tests, a frame for each step; places are pixels from the bottom left.</summary>
static class Finger
{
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
