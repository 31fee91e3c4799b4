namespace Trelm.Engine;

/// <summary>
/// The comparison with the stored depth that a pixel must pass to be drawn. Materials store the test as a number, so the order of these
/// values must not change.
/// </summary>
public enum DepthTest : byte { Off, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always }
