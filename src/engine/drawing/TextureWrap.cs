namespace Trelm.Engine;

/// <summary>What a texture shows at coordinates outside of the range from 0 to 1.</summary>
public enum TextureWrap { Repeat, Clamp, Mirror }
