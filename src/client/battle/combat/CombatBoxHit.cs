namespace Trelm.Battle;

/// <summary>
/// A hit on a vehicle's hull: the point that was hit, the normal of the hull there, and the direction in which a deflected shot flies on.
/// </summary>
public struct CombatBoxHit
{
    public Vector3 Point, Normal, Reflect;

    public readonly bool IsHit => Point != Vector3.Zero;

    public void Clear() => this = default;
}
