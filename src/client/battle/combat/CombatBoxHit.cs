namespace Trelm.Battle;

/// <summary>Where a vehicle's hull was hit, and where a shot would glance off to.</summary>
public struct CombatBoxHit
{
    public Vector3 Point, Normal, Reflect;

    public readonly bool IsHit => Point != Vector3.Zero;

    public void Clear() => this = default;
}
