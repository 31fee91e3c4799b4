namespace Trelm.Engine;

/// <summary>What a curve or an animation clip does before its beginning and after its end.</summary>
public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }
