namespace Trelm.Engine;

/// <summary>A finger on the screen, or the mouse with its left button down. Positions are pixels from the bottom left.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta);
