namespace Trelm.Battle;

/// <summary>A shell that falls on its target.</summary>
public sealed class BulletParabola : BaseBullet
{
    public override void Update(float dt) { }
}
