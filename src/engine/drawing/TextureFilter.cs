namespace Trelm.Engine;

/// <summary>How texels blend into pixels.</summary>
public enum TextureFilter { Point, Bilinear, Trilinear }
