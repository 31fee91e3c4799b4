namespace Trelm.Engine;

/// <summary>A factor for blending. The source is the pixel being drawn, the target is the pixel that is already there.</summary>
public enum BlendFactor : byte
{
    Zero, One, SourceColor, TargetColor, SourceAlpha, TargetAlpha,
    OneMinusSourceColor, OneMinusTargetColor, OneMinusSourceAlpha, OneMinusTargetAlpha,
}
