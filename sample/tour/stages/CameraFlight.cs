namespace Trelm.Sample.Tour;

/// <summary>Moves the main camera to the next view each time the space bar is pressed.</summary>
sealed class CameraFlight : Component
{
    int next;

    /// <summary>
    /// The views, in the order of the visits. x and z are the point on the ground in the middle of the picture, y is the camera's height.
    /// </summary>
    public List<Vector3> views = [];

    /// <summary>The point on the ground from which the views are measured.</summary>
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
