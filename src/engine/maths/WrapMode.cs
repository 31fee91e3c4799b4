namespace Trelm.Engine;

/// <summary>
/// What a curve or an animation clip does before its beginning and after its end. Loop starts again from the beginning, PingPong runs
/// forwards and backwards in turn, and ClampForever keeps the last value.
/// </summary>
public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }
