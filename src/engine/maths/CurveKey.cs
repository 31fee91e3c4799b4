namespace Trelm.Engine;

/// <summary>One point of a curve, with the slopes before and after it.</summary>
public record struct CurveKey(float Time, float Value, float InTangent = 0f, float OutTangent = 0f);
