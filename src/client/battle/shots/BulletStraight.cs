namespace Trelm.Battle;

/// <summary>A bullet that flies straight, and may glance off a hull.</summary>
public sealed class BulletStraight : BaseBullet
{
    public override void Update(float dt) { }
}
