namespace Trelm.Engine;

/// <summary>Whom it concerns, and where the pointer is, in pixels from the bottom left.</summary>
public readonly record struct PointerEvent(GameObject Target, Vector2 Position);
