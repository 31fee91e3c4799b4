namespace Trelm.Engine;

/// <summary>
/// The continuation of a curve or an animation clip before its beginning and after its end. Loop starts again from the beginning, and
/// PingPong runs forwards and backwards in turn. With the other modes, a curve keeps its first or last value. A clip then ends, or with
/// ClampForever stays in its last pose.
/// </summary>
public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }
