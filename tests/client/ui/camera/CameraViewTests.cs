using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the view of the camera after zooming, in narrow windows and when the device is turned.</summary>
public sealed class CameraViewTests : DrawingTest
{
    readonly Camera camera = AddCamera();

    [Fact]
    public void Zoom_follows_the_curves_of_the_scene_within_its_height_limits()
    {
        camera.IsMain = true;
        Lighting.Fog = FogMode.Linear;
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom =>
        {
            zoom.cameraMinHeight = 40f;
            zoom.cameraMaxHeight = 60f;
            zoom.posVer = Curve.Constant(2f);
            zoom.posHor = Curve.Constant(-3f);
            zoom.rotX = Curve.Straight((50f, 70f), (60f, 80f));
            zoom.fogStart = Curve.Constant(5f);
            zoom.fogEnd = Curve.Constant(9f);
        });
        var place = new GameObject("place");
        place.Transform.Position = new(0f, 50f, 0f);
        var control = place.Add<CameraController>();
        GameLoop.Step();
        Assert.Equal(70f, camera.Transform.Euler.X, 0.01f);

        // The 200 pixels raise the camera by 2. For each of these units, the curves move it by 2 along x and by -3 along z, and turn it by
        // 1 degree.
        control.ZoomOut(100f, 100f);
        Assert.Equal(new(2f * 2f, 50f + 2f, 2f * -3f), camera.Transform.Position);
        Assert.Equal(70f + 2f, camera.Transform.Euler.X, 0.01f);
        Assert.Equal((5f, 9f), (Lighting.FogStart, Lighting.FogEnd));

        // The camera does not go beyond its greatest and its smallest height.
        control.ZoomOut(5000f, 0f);
        Assert.Equal(60f, camera.Transform.Position.Y);
        control.ZoomIn(5000f, 0f);
        Assert.Equal(40f, camera.Transform.Position.Y);
    }

    [Fact]
    public void Narrow_window_shows_the_same_width_of_the_scene()
    {
        camera.Orthographic = false;
        camera.FieldOfView = 40f;
        camera.Object.Add<CameraAspectAdapteScreen>();
        // The first window has the usual aspect ratio of 9:16. The second one is narrower.
        var usual = WidthIn(90, 160);
        Assert.Equal(usual, WidthIn(60, 180), 0.001f);

        // Returns the visible width of the scene in a window of this size.
        float WidthIn(int width, int height)
        {
            Window.Main!.Resize(width, height);
            for (var i = 0; i < 2; i++) GameLoop.Step();
            Window.Main.Resize(Width, Height);
            return MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2f) * width / height;
        }
    }

    [Theory]
    [InlineData(0f, 0f, -1f, 0f)]       // The device lies on a table, so its back points down.
    [InlineData(90f, 0f, 0f, 1f)]       // The device stands upright, so its back points forward.
    public void Camera_looks_where_the_back_of_the_device_points(float raised, float x, float y, float z)
    {
        Gyroscope.Simulated = () => (Rotation.Euler(raised, 0f, 0f), default);
        camera.Object.Add<CameraControllerByGyro>();
        for (var i = 0; i < 20; i++) GameLoop.Step();
        Assert.Equal(0f, Vector3.Distance(new(x, y, z), camera.Transform.Forward), 0.01f);
    }
}
