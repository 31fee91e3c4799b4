namespace Trelm.Engine;

/// <summary>One point of a curve, with the slopes of the curve before and after this point. An infinite slope makes a step.</summary>
public record struct CurveKey(float Time, float Value, float InTangent = 0f, float OutTangent = 0f);
