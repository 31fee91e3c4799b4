namespace Trelm.Battle;

/// <summary>Moves the shell of a <see cref="TestBullet"/>.</summary>
public sealed class TestBulletParabola
{
    GameObject? shell;
    ShellPath path;
    Vector3 end, last;
    float beginTime;

    public void OnInit(GameObject bullet, Vector3 start, Vector3 end, float angle, float gravity)
    {
        shell = bullet;
        path = new(start, end, angle, gravity);
        this.end = end;
        last = start;
        beginTime = Clock.RealTime;
        bullet.SetActive(false);
        bullet.Transform.SetPlace(start, path.Rotation);
        bullet.SetActive(true);
        bullet.Get<BulletTrail>()?.Begin(path.Duration);
    }

    public void Update()
    {
        if (!shell.IsAlive()) return;
        var time = Clock.RealTime - beginTime;
        var place = time < path.Duration ? path.At(time) : end;
        if (place == last) return;
        shell.Transform.SetPlace(place, Rotation.Look(place - last));
        last = place;
    }
}
