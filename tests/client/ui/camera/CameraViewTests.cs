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
        // For each unit that the camera rises, it moves by 2 along x and by -3 along z. From a height of 50 on, it also turns by 1 degree.
        const float MoveX = 2f, MoveZ = -3f;
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom =>
        {
            zoom.cameraMinHeight = 40f;
            zoom.cameraMaxHeight = 60f;
            zoom.posVer = Curve.Constant(MoveX);
            zoom.posHor = Curve.Constant(MoveZ);
            zoom.rotX = Curve.Straight((50f, 70f), (60f, 80f));
            zoom.fogStart = Curve.Constant(5f);
            zoom.fogEnd = Curve.Constant(9f);
        });
        // The camera starts at the position of the object that has the CameraController.
        const float StartHeight = 50f;
        var place = new GameObject("place");
        place.Transform.Position = new(0f, StartHeight, 0f);
        var control = place.Add<CameraController>();
        GameLoop.Step();
        Assert.Equal(70f, camera.Transform.Euler.X, 0.01f);

        // Two fingers move towards each other, by 100 pixels each. Each pixel raises the camera by 0.01.
        const float Rise = (100f + 100f) * 0.01f;
        control.ZoomOut(inLeftBottomMove: 100f, inRightTopMove: 100f);
        Assert.Equal(new(Rise * MoveX, StartHeight + Rise, Rise * MoveZ), camera.Transform.Position);
        Assert.Equal(70f + Rise, camera.Transform.Euler.X, 0.01f);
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
        var usualWidth = VisibleWidthIn(90, 160);
        Assert.Equal(usualWidth, VisibleWidthIn(60, 180), 0.001f);

        // Returns the width of the scene that a window of this size shows at a distance of 1 from the camera.
        float VisibleWidthIn(int windowWidth, int windowHeight)
        {
            Window.Main!.Resize(windowWidth, windowHeight);
            GameLoop.Step();
            // Restore the size of the window. The camera adapts its field of view only in the next frame, so read the present one below.
            Window.Main.Resize(Width, Height);
            // Compute the visible height at a distance of 1. The field of view is the angle from the lower to the upper edge, and half of
            // it reaches from the middle to the upper edge.
            var visibleHeight = 2f * MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2f);
            return visibleHeight * windowWidth / windowHeight;
        }
    }

    [Theory]
    [InlineData(0f, 0f, -1f, 0f)]       // The device lies on a table, so its back points down.
    [InlineData(90f, 0f, 0f, 1f)]       // The device stands upright, so its back points forward.
    public void Camera_looks_where_the_back_of_the_device_points(float raised, float x, float y, float z)
    {
        Gyroscope.Simulated = () => (Rotation.Euler(raised, 0f, 0f), default);
        camera.Object.Add<CameraControllerByGyro>();
        // The camera turns gradually, which takes a few frames.
        for (var i = 0; i < 20; i++) GameLoop.Step();
        Assert.Equal(0f, Vector3.Distance(new(x, y, z), camera.Transform.Forward), 0.01f);
    }
}
