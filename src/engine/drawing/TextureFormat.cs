namespace Trelm.Engine;

/// <summary>
/// How texels are stored. The names list the channels from the lowest byte to the highest, but those of the 16-bit formats (Rgb565 and
/// Argb1555) from the highest bits to the lowest.
/// </summary>
public enum TextureFormat { Rgba32, Rgb24, Rgb565, Argb1555, R8, Alpha8, RgbaHalf, RgbaFloat, Depth }
