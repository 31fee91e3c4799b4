namespace Trelm.Sample.Tour;

/// <summary>Moves the main camera to the next view each time the space bar is pressed.</summary>
sealed class CameraFlight : Component
{
    /// <summary>Number of views that were shown. The views repeat after the last one.</summary>
    int nextView;

    /// <summary>
    /// The views, in the order of the visits. x and z are the point on the ground in the middle of the picture, y is the camera's height.
    /// </summary>
    public List<Vector3> views = [];

    /// <summary>The point on the ground from which the views are measured.</summary>
    public Vector3 origin;

    protected override void OnCreated() => ShowNextView();

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) ShowNextView();
    }

    /// <summary>Moves the camera, which keeps its direction, so that the target of the next view is in the middle of the picture.</summary>
    void ShowNextView()
    {
        if (Camera.Main is not { } camera || views.Count == 0) return;
        var view = views[nextView++ % views.Count];
        var target = origin + view with { Y = 0f };

        // Go from the target against the direction of the camera until the wanted height is reached.
        var direction = Vector3.Transform(Vector3.UnitZ, camera.Transform.Rotation);
        camera.Transform.Position = target + direction * (view.Y / direction.Y);
    }
}
