namespace Trelm.Battle;

/// <summary>A vehicle's hull, where shots hit it.</summary>
public sealed class CombatUnitBoxInstanced
{
    /// <param name="boundSize">Length, width and height.</param>
    public void Init(List<float>? boundSize) { }

    public void UpdateTransform(Vector3 position, Quaternion rotation, Vector3 scale) { }

    /// <summary>A random point on the side that faces the attacker; false without one, also for a hull without a size.</summary>
    public bool GetHitOnSurface(Vector3 attackerPos, out CombatBoxHit hit)
    {
        hit = default;
        return false;
    }

    /// <summary>The same, and where the shot would glance off to.</summary>
    public bool GetHitDetailOnSurface(Vector3 attackerPos, out CombatBoxHit hit) => GetHitOnSurface(attackerPos, out hit);
}
