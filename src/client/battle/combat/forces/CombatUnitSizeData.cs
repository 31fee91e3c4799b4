namespace Trelm.Battle;

/// <summary>A place in a formation that is taken: its centre, and the radius of the figure that stands there.</summary>
public record struct CombatUnitSizeData(Vector3 pos, float sizeVal);
