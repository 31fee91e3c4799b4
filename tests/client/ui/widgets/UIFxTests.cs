using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the drawing order, scale and clipping of particle effects between widgets.</summary>
public class UIFxTests : DrawingTest
{
    readonly ScreenRoot root = new GameObject("root").Add<ScreenRoot>();
    readonly WidgetPanel panel;

    public UIFxTests() => panel = AddPanel(depth: 5);

    WidgetPanel AddPanel(int depth)
    {
        var panel = new GameObject("panel").Add<WidgetPanel>();
        panel.Transform.SetParent(root.Transform, keepWorld: false);
        panel.depth = depth;
        return panel;
    }

    /// <summary>Adds a widget to a panel, on the given object or on a new one.</summary>
    static T Place<T>(WidgetPanel panel, int depth, GameObject? target = null) where T : Widget, new()
    {
        target ??= new GameObject(typeof(T).Name);
        target.Transform.SetParent(panel.Transform, keepWorld: false);
        var widget = target.Add<T>();
        widget.depth = depth;
        // Setting mainTexture of an image would take a reference, which needs the content system.
        if (widget is UIImage image) image.texture = Texture2D.White;
        else widget.mainTexture = Texture2D.White;
        return widget;
    }

    static Material AddRenderer(GameObject target)
    {
        var material = Plain(Color.Red);
        target.Add<MeshRenderer>().SharedMaterial = material;
        return material;
    }

    [Fact]
    public void Effects_have_a_render_queue_between_the_widgets_in_front_and_behind()
    {
        var sparks = new GameObject("sparks");
        var between = AddRenderer(sparks);
        Widget back = Place<TexturePicture>(panel, depth: 1), front = Place<TexturePicture>(panel, depth: 3);
        Place<UIFx>(panel, depth: 2, sparks);
        var group = Place<UIFxRoot>(panel, depth: 4);
        var below = new GameObject("below");
        below.Transform.SetParent(group.Transform, keepWorld: false);
        var grouped = AddRenderer(below);
        var trail = Plain(Color.Red);
        below.Add<ParticleRenderer>(particles => particles.TrailMaterial = trail);

        // A second effect with the same material gets its own copy, so it does not change the queue of the first one.
        var twin = new GameObject("twin");
        twin.Add<MeshRenderer>().SharedMaterial = between;
        Place<UIFx>(panel, depth: 5, twin).bIsInstanceMaterial = true;
        GameLoop.Step();

        // The queues of the UI begin at 3000. The group and its trail share one.
        Assert.Equal([3000, 3001, 3002, 3003, 3003], Queues());

        // A picture in a panel behind this one takes the first queue.
        Place<TexturePicture>(AddPanel(depth: 0), depth: 0);
        GameLoop.Step();
        Assert.Equal([3001, 3002, 3003, 3004, 3004], Queues());

        // A panel can also have a fixed queue, with which its first widget begins.
        panel.fixedQueue = 4000;
        GameLoop.Step();
        Assert.Equal([4000, 4001, 4002, 4003, 4003], Queues());

        int[] Queues() => [back.batch!.renderQueue, between.RenderQueue, front.batch!.renderQueue, grouped.RenderQueue, trail.RenderQueue];
    }

    [Theory]
    [InlineData(150f, 1.5f)]
    [InlineData(250f, 2.5f)]    // The scale also grows beyond the two given heights.
    public void Effect_grows_with_the_height_of_the_main_camera(float height, float scale)
    {
        var camera = AddCamera();
        camera.IsMain = true;
        camera.Transform.Position = new(0f, height, 0f);
        var sparks = new GameObject("sparks");
        sparks.Add<ParticleSystem>();
        var effect = Place<UIFx>(panel, depth: 0, sparks);
        // Two camera heights, and the scales at these heights.
        effect.scaleParam = new(100f, 200f, 1f, 2f);
        GameLoop.Step();
        Assert.Equal(scale, sparks.Transform.LocalScale.X, precision: 3);
    }

    [Fact]
    public void Effect_with_a_clipping_shader_is_clipped_to_the_region_of_its_panel()
    {
        AddCamera();
        (panel.clipping, panel.ownRegion) = (Clipping.SoftClip, new(0f, 0f, 800f, 800f));
        // Use the clipping variant of a widget shader, which is created when this shader is loaded.
        Assert.NotNull(KivuShaderLoader.LoadShader("Unlit/Transparent Colored"));
        var sparks = new GameObject("sparks");
        var renderer = sparks.Add<MeshRenderer>();
        renderer.Mesh = Square(1.6f);
        renderer.Mesh.Colors.Set([Color.Red, Color.Red, Color.Red, Color.Red]);
        renderer.SharedMaterial = new(Shader.Find("Hidden/Unlit/Transparent Colored 1 (SoftClip)")) { MainTexture = Texture2D.White };
        Place<UIFx>(panel, depth: 0, sparks).isAdaptClipShader = true;
        // Undo the scale of the UI, because the vertices of particles are in world space.
        sparks.Transform.LocalScale = new(1f / root.Transform.LocalScale.X);
        GameLoop.Step();
        // The square is 1.6 world units high, and the screen 2, so the square covers most of the screen. But the clip region is only 800 UI
        // units high, and the screen 1920. So the region ends before the middle of the screen's upper half.
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Black, Pixel(Width / 2, Height * 3 / 4));
    }

    [Fact]
    public void Effect_is_smaller_on_a_screen_that_is_narrower_than_the_reference_screen()
    {
        var sparks = new GameObject("sparks");
        sparks.Add<ParticleSystem>();
        Place<UIFx>(panel, depth: 0, sparks).bEableUpdate = true;
        Window.Main!.Resize(100, 200);
        // The UI needs some frames to adapt to the new window size.
        for (var i = 0; i < 3; i++) GameLoop.Step();
        // The reference screen is 16/9 times as high as wide, and this screen twice as high.
        Assert.Equal(16f / 9f / 2f, sparks.Transform.LocalScale.X, precision: 3);
    }

    [Fact]
    public void Effect_without_a_screen_root_is_not_scaled()
    {
        var inWorld = new GameObject("smoke");
        inWorld.Add<ParticleSystem>();
        inWorld.Add<UIFx>();
        GameLoop.Step();
        Assert.Equal(Vector3.One, inWorld.Transform.LocalScale);
    }
}
