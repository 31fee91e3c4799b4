namespace Trelm.Battle;

/// <summary>Lets developers try out a shell: the key 1 sends it from one object to another. It does no damage.</summary>
public sealed class TestBullet : Component
{
    readonly TestBulletParabola shell = new();

    public GameObject? bullet;
    public Transform? StartPos, EndPos;
    public float angle = 60f, gravity = -10f;

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Digit1) && bullet.IsAlive() && StartPos.IsAlive() && EndPos.IsAlive())
            shell.OnInit(bullet, StartPos.Position, EndPos.Position, angle, gravity);
        shell.Update();
    }
}
