namespace Trelm.Engine;

/// <summary>
/// A finger on the screen, or the mouse with its left button down. The position is in pixels from the bottom left, and Delta is the
/// movement since the last frame.
/// </summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta);
