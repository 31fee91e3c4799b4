namespace Trelm.Engine;

/// <summary>One thing that happened to a finger, a key, the mouse or a text. The window and tests feed them in alike.</summary>
public readonly record struct InputEvent
{
    internal enum Kind { TouchDown, TouchMove, TouchUp, TouchCancel, KeyDown, KeyUp, Pointer, Scroll, Text, Composition }

    internal Kind What { get; private init; }
    internal int Id { get; private init; }
    internal Key Key { get; private init; }
    internal Vector2 Position { get; private init; }
    internal string Characters { get; private init; }

    /// <summary>Positions are pixels from the bottom left of the picture.</summary>
    public static InputEvent TouchDown(int id, Vector2 position) => new() { What = Kind.TouchDown, Id = id, Position = position };
    public static InputEvent TouchMove(int id, Vector2 position) => new() { What = Kind.TouchMove, Id = id, Position = position };
    public static InputEvent TouchUp(int id, Vector2 position) => new() { What = Kind.TouchUp, Id = id, Position = position };
    public static InputEvent TouchCancel(int id) => new() { What = Kind.TouchCancel, Id = id };

    public static InputEvent KeyDown(Key key) => new() { What = Kind.KeyDown, Key = key };
    public static InputEvent KeyUp(Key key) => new() { What = Kind.KeyUp, Key = key };

    /// <summary>The mouse has moved, with or without a button.</summary>
    public static InputEvent Pointer(Vector2 position) => new() { What = Kind.Pointer, Position = position };

    /// <summary>Notches of the wheel, away from the person is positive.</summary>
    public static InputEvent Scroll(float notches) => new() { What = Kind.Scroll, Position = new(0f, notches) };

    public static InputEvent Text(string characters) => new() { What = Kind.Text, Characters = characters };

    /// <summary>What the input method shows so far, and the cursor's place in it.</summary>
    public static InputEvent Composition(string characters, int cursor) => new() { What = Kind.Composition, Characters = characters, Id = cursor };
}
