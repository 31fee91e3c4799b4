namespace Trelm.Battle;

/// <summary>A place that is taken, and how much room.</summary>
public record struct CombatUnitSizeData(Vector3 pos, float sizeVal);
