namespace Trelm.Sample.Tour;

/// <summary>Moves the main camera from view to view, one further with each press of the space bar.</summary>
sealed class CameraFlight : Component
{
    int next;

    /// <summary>Each a point of the ground in the middle of the picture (x, z), and the camera's height (y).</summary>
    public List<Vector3> views = [];

    /// <summary>The views are seen from here.</summary>
    public Vector3 origin;

    protected override void OnCreated() => Go();

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Go();
    }

    void Go()
    {
        if (Camera.Main is not { } camera || views.Count == 0) return;
        var view = views[next++ % views.Count];
        var ahead = Vector3.Transform(Vector3.UnitZ, camera.Transform.Rotation);
        camera.Transform.Position = origin + view with { Y = 0f } + ahead * (view.Y / ahead.Y);
    }
}
