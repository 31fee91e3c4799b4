namespace Trelm.Battle;

/// <summary>A position that is taken, and the radius around it.</summary>
public record struct CombatUnitSizeData(Vector3 pos, float sizeVal);
