namespace Trelm.Battle;

/// <summary>
/// A hit on a vehicle's hull: its point, the normal of the side that was hit, and the direction in which the shot would be deflected.
/// </summary>
public struct CombatBoxHit
{
    public Vector3 Point, Normal, Reflect;

    public readonly bool IsHit => Point != Vector3.Zero;

    public void Clear() => this = default;
}
