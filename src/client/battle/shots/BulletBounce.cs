namespace Trelm.Battle;

/// <summary>What glances off a hull. Its bullet steps it.</summary>
public sealed class BulletBounce
{
    public void Init(Vector3 startPos, Vector3 scale, CombatBoxHit hit, WeaponData weapon) { }
    public void Update() { }
    public void Destroy() { }
}
