namespace Trelm.Engine;

/// <summary>How a texture holds its texels; each name lists the channels from the lowest byte on, except the packed ones.</summary>
public enum TextureFormat { Rgba32, Rgb24, Rgb565, Argb1555, R8, Alpha8, RgbaHalf, RgbaFloat, Depth }
