using static SDL.SDL3;

namespace Trelm.Engine.Tests;

public class CameraTests : DrawingTest
{
    /// <summary>An image effect that inverts the colours.</summary>
    sealed class Invert : Component, IImageEffect
    {
        public void OnImage(RenderTexture picture, RenderTexture? target) => Graphics.Blit(picture, target, Inverting);
    }

    static readonly Material Inverting = new(Shader.Load("""
        { "name": "Test/Invert", "depthTest": "off", "cull": "off" }
        VARYING vec2 uv;
        #vertex
        void main() { uv = uv0.xy; gl_Position = toClip(position); }
        #fragment
        uniform sampler2D _MainTex;
        void main() { result = vec4(1.0 - texture(_MainTex, uv).rgb, 1.0); }
        """u8, "invert.shader"));

    [Fact]
    public void A_mesh_drawn_for_one_frame_is_gone_in_the_next()
    {
        AddCamera().Background = Color.Blue;
        Graphics.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red));
        GameLoop.Step();
        // The square covers only the middle of the screen, and not the corner.
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Blue, Pixel(2, 2));
        GameLoop.Step();
        AssertColor(Color.Blue, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void Screen_is_black_while_no_camera_draws_to_it()
    {
        var camera = AddCamera();
        camera.Background = Color.Red;
        GameLoop.Step();
        camera.Target = new(Width, Height);
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(2, 2));
    }

    [Fact]
    public unsafe void Only_cameras_with_a_target_texture_draw_while_the_window_is_hidden()
    {
        Camera camera = AddCamera(), baker = AddCamera();
        camera.Background = Color.Blue;
        baker.Target = new(4, 4);
        GameLoop.Step();
        camera.Background = Color.Red;
        baker.Background = Color.Green;
        SDL_HideWindow(Window.Main!.Handle);
        GameLoop.Step();
        SDL_ShowWindow(Window.Main.Handle);
        // The screen still has the colour from before the window was hidden.
        AssertColor(Color.Blue, Pixel(2, 2));
        AssertColor(Color.Green, Shot(baker.Target).GetPixel(2, 2));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(2, 2));
    }

    [Fact]
    public void X_points_right_y_points_up_and_only_front_faces_are_drawn()
    {
        AddCamera();
        Graphics.DrawMesh(Square(), Matrix.Translate(new(1f, 0.5f, 0f)), Plain(Color.Red));
        // The green square shows its back to the camera. The yellow one is mirrored, but still shows its front.
        Graphics.DrawMesh(Square(), Matrix.Place(new(-1f, 0f, 0f), Rotation.Euler(0f, 180f, 0f), Vector3.One), Plain(Color.Green));
        Graphics.DrawMesh(Square(), Matrix.Place(new(-1f, -0.9f, 0f), Quaternion.Identity, new(-0.4f, 1f, 1f)), Plain(Color.Yellow));
        GameLoop.Step();
        AssertColor(Color.Red, PixelAt(1f, 0.5f));
        AssertColor(Color.Black, PixelAt(-1f, 0f));
        AssertColor(Color.Yellow, PixelAt(-1f, -0.9f));
    }

    [Fact]
    public void Objects_that_are_drawn_together_look_as_if_drawn_one_by_one()
    {
        AddCamera();
        var mesh = Square(0.2f);
        var material = Plain(Color.Red);
        for (var i = 0; i < 10; i++)
        {
            var renderer = new GameObject("square").Add<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterial = material;
            // The squares stand side by side: the first five in an upper row, the others in a lower one. Every second square is mirrored,
            // and the last one has its own colour.
            renderer.Transform.Position = new(-0.9f + i * 0.2f, i < 5 ? 0.5f : -0.5f, 0f);
            renderer.Transform.LocalScale = new(i % 2 == 0 ? 1f : -1f, 1f, 1f);
            if (i == 9) renderer.SetBlock(Colored(Color.Blue));
        }
        GameLoop.Step();
        for (var i = 0; i < 10; i++)
            AssertColor(i == 9 ? Color.Blue : Color.Red, PixelAt(-0.9f + i * 0.2f, i < 5 ? 0.5f : -0.5f));
        // The lower row begins to the right of the upper one, so there is nothing below the upper row.
        AssertColor(Color.Black, PixelAt(-0.5f, -0.5f));
    }

    [Fact]
    public void Replacement_material_is_used_for_every_object_of_the_camera()
    {
        AddCamera().Replacement = Plain(Color.White);
        Graphics.DrawMesh(Square(0.5f), Matrix.Translate(new(-0.5f, 0f, 0f)), Plain(Color.Red));
        var invisible = new Material(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Clear };
        Graphics.DrawMesh(Square(0.5f), Matrix.Translate(new(0.5f, 0f, 0f)), invisible);
        GameLoop.Step();
        // Both the red square and the invisible one are drawn in white.
        AssertColor(Color.White, PixelAt(-0.5f, 0f));
        AssertColor(Color.White, PixelAt(0.5f, 0f));
    }

    [Fact]
    public void Camera_draws_only_its_layers_and_only_in_its_viewport()
    {
        AddCamera().Background = Color.Blue;
        var second = AddCamera();
        second.Depth = 1f;
        second.Background = Color.Green;
        second.Viewport = new(0.5f, 0f, 0.5f, 1f);
        second.CullingMask = 1 << 5;
        Graphics.DrawMesh(Square(0.5f), Matrix.Identity, Plain(Color.Red));
        // No camera draws the white square, because the second camera does not show layer 0.
        Graphics.DrawMesh(Square(0.5f), Matrix.Identity, Plain(Color.White), camera: second);
        Graphics.DrawMesh(Square(0.5f), Matrix.Identity, Plain(Color.Yellow), layer: 5, camera: second);
        GameLoop.Step();

        // The red square is in the middle of the screen, and the second camera covers its right half.
        AssertColor(Color.Red, Pixel(Width / 2 - 5, Height / 2));
        AssertColor(Color.Green, Pixel(Width / 2 + 5, Height / 2));
        AssertColor(Color.Yellow, Pixel(Width * 3 / 4, Height / 2));
    }

    [Theory]
    [InlineData(TextureFormat.Rgba32)]
    [InlineData(TextureFormat.Rgb565)]
    [InlineData(TextureFormat.Argb1555)]
    [InlineData(TextureFormat.R8)]
    [InlineData(TextureFormat.RgbaHalf)]
    public void Nearer_objects_cover_farther_ones_in_targets_of_every_format(TextureFormat format)
    {
        var camera = AddCamera();
        // This target has no depth buffer of its own, so the camera adds one.
        camera.Target = new(32, 32, depthBits: 0, format, mips: true);
        Graphics.DrawMesh(Square(2f), Matrix.Identity, Plain(Color.Red));
        Graphics.DrawMesh(Square(2f), Matrix.Translate(new(0f, 0f, 1f)), Plain(Color.Blue));
        GameLoop.Step();
        AssertColor(Color.Red, Shot(camera.Target).GetPixel(16, 16));
    }

    [Fact]
    public void Depth_texture_contains_the_distances_from_the_camera()
    {
        var camera = AddCamera();
        camera.Target = new(32, 32, format: TextureFormat.Depth);
        camera.Near = 0f;
        camera.Far = 20f;
        Graphics.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red));
        GameLoop.Step();
        camera.Enabled = false;
        Graphics.Blit(camera.Target, null);
        // The square is 10 units away from the camera, half as far as the camera can see.
        Assert.Equal(0.5f, Pixel(Width / 2, Height / 2).R, 0.01f);
        Assert.Equal(1f, Pixel(2, 2).R, 0.01f);
    }

    [Fact]
    public void Changes_in_BeforeRender_apply_to_the_same_picture()
    {
        var camera = AddCamera();
        Graphics.Clear(Color.Blue);
        var events = new List<string>();
        void Before(Camera rendering)
        {
            events.Add("before");
            rendering.Viewport = new(0f, 0f, 0.5f, 0.5f);
            rendering.Background = Color.Red;
        }
        void After(Camera rendering) => events.Add("after");
        Camera.BeforeRender += Before;
        Camera.AfterRender += After;
        try
        {
            GameLoop.Step();
            // A camera that does not draw, because nobody can see the window, raises no events.
            Graphics.IsWatched = false;
            GameLoop.Step();
        }
        finally
        {
            Graphics.IsWatched = true;
            Camera.BeforeRender -= Before;
            Camera.AfterRender -= After;
        }
        // The camera has drawn only its new viewport, the lower left quarter of the screen, and with the new background.
        Assert.Equal(["before", "after"], events);
        AssertColor(Color.Red, Pixel(10, 10));
        AssertColor(Color.Blue, Pixel(Width - 2, Height - 2));
        Assert.Equal(new Rect(0f, 0f, Width / 2f, Height / 2f), camera.Area);
    }

    [Fact]
    public void Image_effect_changes_the_finished_picture_only_while_enabled()
    {
        var camera = AddCamera();
        camera.Background = Color.Red;
        var effect = camera.Object.Add<Invert>();
        GameLoop.Step();
        // The effect inverts the red background.
        AssertColor(new(0f, 1f, 1f), Pixel(5, 5));
        effect.Enabled = false;
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(5, 5));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Converting_a_point_to_the_screen_and_back_returns_the_same_point(bool orthographic)
    {
        var camera = AddCamera(4f);
        camera.Orthographic = orthographic;
        camera.Transform.SetPlace(new(3f, 5f, -8f), Rotation.Euler(30f, 20f, 0f));
        var point = new Vector3(4f, 1f, 2f);
        var screen = camera.WorldToScreen(point);
        // The z of a point on the screen is its distance in front of the camera, which is negative behind the camera.
        Assert.Equal(Vector3.Dot(point - camera.Transform.Position, camera.Transform.Forward), screen.Z, 4);
        Near(point, camera.ScreenToWorld(screen));
        var ray = camera.ScreenToRay(new(screen.X, screen.Y));
        Near(point, ray.At(Vector3.Dot(point - ray.Origin, ray.Direction)));
        Assert.True(camera.WorldToViewport(camera.Transform.Position - camera.Transform.Forward).Z < 0f);

        // A mesh at this point is drawn at the computed pixel.
        Graphics.DrawMesh(Square(0.4f), Matrix.Place(point, camera.Transform.Rotation, Vector3.One), Plain(Color.Red));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel((int)screen.X, (int)screen.Y));

        static void Near(Vector3 a, Vector3 b) => Assert.True(Vector3.Distance(a, b) < 0.001f, $"{a} is not {b}");
    }
}
