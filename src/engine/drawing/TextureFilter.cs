namespace Trelm.Engine;

/// <summary>How the colour between texels is calculated when a texture is drawn.</summary>
public enum TextureFilter { Point, Bilinear, Trilinear }
