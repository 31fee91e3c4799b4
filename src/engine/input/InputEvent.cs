namespace Trelm.Engine;

/// <summary>
/// An input event of a finger, a key, the mouse or typed text. The window and tests pass these events to <see cref="Input.Feed"/>.
/// </summary>
public readonly record struct InputEvent
{
    /// <summary>The kind of the event.</summary>
    internal enum Kind { TouchDown, TouchMove, TouchUp, TouchCancel, KeyDown, KeyUp, Pointer, Scroll, Text, Composition }

    internal Kind What { get; private init; }

    /// <summary>Number of the finger, or the position of the cursor in unfinished text.</summary>
    internal int Id { get; private init; }

    /// <summary>Position of the cursor in the unfinished text of an input method.</summary>
    internal int Cursor => Id;

    internal Key Key { get; private init; }

    /// <summary>Position in pixels from the bottom left of the screen. For the mouse wheel, y is the number of notches.</summary>
    internal Vector2 Position { get; private init; }

    /// <summary>Notches by which the mouse wheel was turned.</summary>
    internal float Notches => Position.Y;

    internal string Characters { get; private init; }

    internal bool IsTouch => What is Kind.TouchDown or Kind.TouchMove or Kind.TouchUp or Kind.TouchCancel;
    internal bool IsKey => What is Kind.KeyDown or Kind.KeyUp;
    internal bool IsText => What is Kind.Text or Kind.Composition;

    /// <summary>Creates the event of a finger that touches the screen. All positions are in pixels from the bottom left.</summary>
    public static InputEvent TouchDown(int id, Vector2 position) => new() { What = Kind.TouchDown, Id = id, Position = position };
    public static InputEvent TouchMove(int id, Vector2 position) => new() { What = Kind.TouchMove, Id = id, Position = position };
    public static InputEvent TouchUp(int id, Vector2 position) => new() { What = Kind.TouchUp, Id = id, Position = position };

    /// <summary>Creates the event of a touch that ends without a click.</summary>
    public static InputEvent TouchCancel(int id) => new() { What = Kind.TouchCancel, Id = id };

    public static InputEvent KeyDown(Key key) => new() { What = Kind.KeyDown, Key = key };
    public static InputEvent KeyUp(Key key) => new() { What = Kind.KeyUp, Key = key };

    /// <summary>Creates the event of a mouse that moves, with or without a button held down.</summary>
    public static InputEvent Pointer(Vector2 position) => new() { What = Kind.Pointer, Position = position };

    /// <summary>Creates the event of a mouse wheel that turns by a number of notches. Away from the user is positive.</summary>
    public static InputEvent Scroll(float notches) => new() { What = Kind.Scroll, Position = new(0f, notches) };

    /// <summary>Creates the event of typed text.</summary>
    public static InputEvent Text(string characters) => new() { What = Kind.Text, Characters = characters };

    /// <summary>Creates the event of an input method that shows unfinished text, with the cursor at a position in it.</summary>
    public static InputEvent Composition(string characters, int cursor) =>
        new() { What = Kind.Composition, Characters = characters, Id = cursor };
}
