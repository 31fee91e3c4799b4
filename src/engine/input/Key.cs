namespace Trelm.Engine;

/// <summary>The keys that the game uses, named by their position on a US keyboard. Typed characters arrive as text instead.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    Return, Escape, Backspace, Tab, Space,
    Insert, Delete, Home, End, PageUp, PageDown, Left, Right, Up, Down,
    Control, Shift, Alt, BackQuote,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    /// <summary>The right mouse button. The left one is reported as a touch.</summary>
    RightButton,
}
