namespace Trelm.Engine;

/// <summary>What a curve or a clip shows outside its own time.</summary>
public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }
