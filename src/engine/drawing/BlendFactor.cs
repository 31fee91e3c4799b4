namespace Trelm.Engine;

/// <summary>A factor of the blend between what is drawn (source) and what is there (target).</summary>
public enum BlendFactor : byte
{
    Zero, One, SourceColor, TargetColor, SourceAlpha, TargetAlpha,
    OneMinusSourceColor, OneMinusTargetColor, OneMinusSourceAlpha, OneMinusTargetAlpha,
}
