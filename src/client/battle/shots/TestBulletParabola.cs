namespace Trelm.Battle;

/// <summary>Moves the shell that developers launch with <see cref="TestBullet"/>.</summary>
public sealed class TestBulletParabola
{
    GameObject? shell;
    ShellPath path;
    Vector3 end, lastPosition;
    float beginTime;

    /// <summary>Starts the flight.</summary>
    /// <param name="angle">Angle of the start above the horizon, in degrees.</param>
    /// <param name="gravity">Vertical acceleration, as a negative number.</param>
    public void OnInit(GameObject bullet, Vector3 start, Vector3 end, float angle, float gravity)
    {
        shell = bullet;
        path = new(start, end, angle, gravity);
        this.end = end;
        lastPosition = start;
        beginTime = Clock.RealTime;
        // Deactivate the shell while it is moved to the start, so that its effects begin again there.
        bullet.SetActive(false);
        bullet.Transform.SetPlace(start, path.Rotation);
        bullet.SetActive(true);
        bullet.Get<BulletTrail>()?.Begin(path.Duration);
    }

    /// <summary>Moves the shell and turns it in the direction of its flight. Called once per frame.</summary>
    public void Update()
    {
        if (!shell.IsAlive()) return;
        var time = Clock.RealTime - beginTime;
        var position = time < path.Duration ? path.At(time) : end;
        if (position == lastPosition) return;
        shell.Transform.SetPlace(position, Rotation.Look(position - lastPosition));
        lastPosition = position;
    }
}
