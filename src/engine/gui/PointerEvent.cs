namespace Trelm.Engine;

/// <summary>A pointer event: the object that it happened to, and the position of the pointer in pixels from the bottom left.</summary>
public readonly record struct PointerEvent(GameObject Target, Vector2 Position);
