namespace Trelm.Engine;

/// <summary>The part of a texture that is shown at coordinates outside of the range from 0 to 1.</summary>
public enum TextureWrap { Repeat, Clamp, Mirror }
