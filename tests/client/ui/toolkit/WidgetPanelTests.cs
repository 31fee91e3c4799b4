using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the drawing order, clipping, fading and anchors of widgets by the colours on the screen.</summary>
public class WidgetPanelTests : DrawingTest
{
    readonly WidgetPanel panel;

    public WidgetPanelTests()
    {
        AddCamera();
        var root = new GameObject("root").Add<ScreenRoot>();
        panel = new GameObject("panel").Add<WidgetPanel>();
        panel.Transform.SetParent(root.Transform, keepWorld: false);
    }

    /// <summary>Adds a plain square. Its position and size are in UI units.</summary>
    TexturePicture Square(Color color, int size, Vector2 at = default, int depth = 0, Transform? parent = null)
    {
        var square = new GameObject("square").Add<TexturePicture>();
        square.Transform.SetParent(parent ?? panel.Transform, keepWorld: false);
        square.Transform.LocalPosition = new(at, 0f);
        square.mainTexture = Texture2D.White;
        square.color = color;
        square.SetSize(size, size);
        square.depth = depth;
        return square;
    }

    /// <summary>Returns the colour of the screen at a point that is given in UI units from the centre.</summary>
    static Color At(float x, float y) => Pixel(Width / 2 + (int)(x * Height / 1920f), Height / 2 + (int)(y * Height / 1920f));

    [Fact]
    public void Greater_depth_lies_in_front_and_children_get_the_alpha_of_their_parents()
    {
        // The green square will be a child of the red one. It is created before its parent, but must lie in front of it.
        var green = Square(Color.Green, 100, depth: 1);
        var red = Square(Color.Red, 800, depth: 1);
        var blue = Square(Color.Blue, 400, depth: 2);
        green.Transform.SetParent(red.Transform, keepWorld: false);
        green.Transform.LocalPosition = new(300f, 0f, 0f);
        GameLoop.Step();

        // The blue square covers the centre of the red one. The green one lies on the right side of the red one.
        AssertColor(Color.Blue, At(0f, 0f));
        AssertColor(Color.Red, At(-300f, 0f));
        AssertColor(Color.Green, At(300f, 0f));
        // All squares have the same texture, so they are drawn together.
        Assert.Single(panel.batches);

        // With a lower depth, the blue square lies behind the red one, which is half transparent now.
        blue.depth = 0;
        red.alpha = 0.5f;
        GameLoop.Step();
        AssertColor(new(0.5f, 0f, 0.5f), At(0f, 0f));
        Assert.Equal(0.5f, green.GetShownAlpha());

        // Only the red square remains, in front of the black background. The blue one is destroyed at the end of the first frame, so the
        // second frame is drawn without it.
        green.Object.SetActive(false);
        EngineObject.Destroy(blue.Object);
        GameLoop.Step();
        GameLoop.Step();
        AssertColor(new(0.5f, 0f, 0f), At(300f, 0f));
        AssertColor(new(0.5f, 0f, 0f), At(0f, 0f));
    }

    [Fact]
    public void Widget_with_a_destroyed_texture_draws_nothing()
    {
        Square(Color.Red, 800);
        var picture = new Texture2D(1, 1);
        Square(Color.White, 400, depth: 1).mainTexture = picture;
        GameLoop.Step();
        EngineObject.DestroyNow(picture);
        GameLoop.Step();
        AssertColor(Color.Red, At(0f, 0f));
    }

    [Fact]
    public void Panel_that_is_added_later_draws_the_widgets_below_it()
    {
        var window = new GameObject("window");
        window.Transform.SetParent(panel.Transform, keepWorld: false);
        var square = Square(Color.Red, 400, parent: window.Transform);
        GameLoop.Step();
        window.Add<WidgetPanel>().alpha = 0.5f;
        GameLoop.Step();
        // The new panel is half transparent, in front of a black background.
        Assert.Equal("window", square.panel!.Name);
        AssertColor(new(0.5f, 0f, 0f), At(0f, 0f));
    }

    [Fact]
    public void OnDraw_changes_the_material_of_its_own_widget_only()
    {
        var tinted = Square(Color.White, 400, at: new(-400f, 0f));
        Square(Color.White, 400, at: new(400f, 0f));
        var calls = 0;
        tinted.onDraw = material =>
        {
            calls++;
            material.Color = Color.Red;
        };
        // With two cameras, the widget is drawn twice, but the callback runs only once.
        AddCamera().Clear = ClearMode.Nothing;
        GameLoop.Step();
        AssertColor(Color.Red, At(-400f, 0f));
        AssertColor(Color.White, At(400f, 0f));
        Assert.Equal(1, calls);

        // The next widget may get the same draw call from the pool. It must not be red.
        EngineObject.DestroyNow(tinted.Object);
        Square(Color.White, 400, at: new(-400f, 0f), depth: -1);
        GameLoop.Step();
        AssertColor(Color.White, At(-400f, 0f));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Panel_clips_and_fades_its_content_even_if_its_object_also_has_a_widget(bool widgetFirst)
    {
        var window = new GameObject("window");
        window.Transform.SetParent(panel.Transform, keepWorld: false);
        if (widgetFirst) window.Add<Widget>();
        var clip = window.Add<WidgetPanel>();
        if (!widgetFirst) window.Add<Widget>();
        clip.clipping = Clipping.SoftClip;
        clip.alpha = 0.5f;
        var inner = new GameObject("inner").Add<WidgetPanel>();
        inner.Transform.SetParent(window.Transform, keepWorld: false);
        Square(Color.Red, 1500, parent: inner.Transform);
        GameLoop.Step();
        // The panel is half transparent, in front of a black background. Its region is 300 units wide by default, so it ends 150 units from
        // the centre.
        AssertColor(new(0.5f, 0f, 0f), At(0f, 0f));
        AssertColor(Color.Black, At(300f, 0f));
    }

    [Fact]
    public void Widget_that_is_added_between_others_becomes_their_parent_until_it_is_disabled()
    {
        var row = new GameObject("row");
        row.Transform.SetParent(panel.Transform, keepWorld: false);
        var square = Square(Color.Red, 400, parent: row.Transform);
        GameLoop.Step();
        var added = row.Add<Widget>();
        added.alpha = 0.5f;
        Assert.Equal(0.5f, square.GetShownAlpha());

        // Without the added widget, the square gets only the alpha of the panel. Both together would make 0.5 * 0.5.
        panel.alpha = 0.5f;
        added.Enabled = false;
        Assert.Equal(0.5f, square.GetShownAlpha());
        Assert.Same(panel, square.parent);
    }

    [Fact]
    public void Four_nested_regions_clip_the_content_in_both_directions()
    {
        // The regions are alternately narrow (1000 and 800 units wide) and low (900 and 700 units high).
        var innermost = panel;
        for (var i = 0; i < 4; i++)
        {
            var inner = new GameObject("inner").Add<WidgetPanel>();
            inner.Transform.SetParent(innermost.Transform, keepWorld: false);
            inner.clipping = Clipping.SoftClip;
            inner.ownRegion = i % 2 == 0 ? new(0f, 0f, 1000f - i * 100f, 1500f) : new(0f, 0f, 1500f, 1000f - i * 100f);
            innermost = inner;
        }
        Square(Color.Red, 1500, parent: innermost.Transform);
        GameLoop.Step();
        AssertColor(Color.Red, At(0f, 0f));
        // The point on the right is outside of the narrow regions, and the point at the top outside of the low ones.
        AssertColor(Color.Black, At(600f, 0f));
        AssertColor(Color.Black, At(0f, 600f));
    }

    [Fact]
    public void Panel_inside_another_is_clipped_to_both_regions()
    {
        panel.clipping = Clipping.SoftClip;
        panel.softEdge = Vector2.One;
        panel.ownRegion = new(0f, 0f, 600f, 600f);
        var inner = new GameObject("inner").Add<WidgetPanel>();
        inner.Transform.SetParent(panel.Transform, keepWorld: false);
        inner.Transform.LocalPosition = new(300f, 0f, 0f);
        inner.clipping = Clipping.SoftClip;
        inner.ownRegion = new(0f, 0f, 400f, 400f);
        Square(Color.Red, 1500, parent: inner.Transform);
        Square(Color.Blue, 1500);
        GameLoop.Step();

        // The blue square fills the outer region, which reaches from -300 to 300 in both directions.
        AssertColor(Color.Blue, At(-200f, 0f));
        AssertColor(Color.Black, At(-400f, 0f));
        // The red square fills the part of the inner region within the outer one: from 100 to 300, and from -200 to 200 vertically.
        AssertColor(Color.Red, At(200f, 0f));
        AssertColor(Color.Blue, At(0f, 0f));
        AssertColor(Color.Black, At(400f, 0f));
        AssertColor(Color.Blue, At(200f, 280f));
    }

    [Fact]
    public void Content_fades_out_at_soft_edges_and_is_hidden_by_a_mask()
    {
        Square(Color.Red, 1500);
        (panel.clipping, panel.softEdge, panel.ownRegion) = (Clipping.SoftClip, new(100f, 1f), new(0f, 0f, 800f, 800f));
        GameLoop.Step();
        // The region ends at 400, and its soft edge begins at 300. So the content is half transparent at 350.
        AssertColor(Color.Red, At(0f, 0f));
        AssertColor(new(0.5f, 0f, 0f), At(350f, 0f));

        // The left half of the mask is opaque, and the right half transparent.
        var half = new Texture2D(2, 1) { Filter = TextureFilter.Point };
        half.SetPixel(0, 0, Color.White);
        half.SetPixel(1, 0, default);
        half.Apply();
        (panel.clipping, panel.maskTexture) = (Clipping.TextureClip, half);
        GameLoop.Step();
        AssertColor(Color.Red, At(-200f, 0f));
        AssertColor(Color.Black, At(200f, 0f));
    }

    [Fact]
    public void Widget_with_a_pivot_grows_when_the_camera_rises()
    {
        // The shader scales a widget around its pivot. The panel passes the positions relative to the pivot to the shader as normals.
        panel.writesNormals = true;
        var sign = Square(Color.Red, 400);
        // Each of the first two settings is a camera height, plus a hundredth of the scale at this height: 100.01 is the scale 1 at the
        // height 100, and 200.02 the scale 2 at the height 200. The widget fades out between the heights 1000 and 2000.
        sign.geometry.SetPivot(sign.Transform, new(100.01f, 200.02f, 1000f, 2000f));
        GameLoop.Step();
        // The camera begins at the height 0, where the scale is 1. So the square reaches 200 units to the right.
        AssertColor(Color.Black, At(300f, 0f));
        // Raise the camera to the height 200, where the square reaches 400 units to the right. The UI moves along, to stay in the picture.
        var rise = new Vector3(0f, 200f, 0f);
        Scenes.Find<Camera>()!.Transform.Position += rise;
        panel.Object.GetAbove<ScreenRoot>()!.Transform.Position += rise;
        GameLoop.Step();
        AssertColor(Color.Red, At(300f, 0f));
    }

    [Fact]
    public void Camera_draws_only_the_panels_on_its_layers()
    {
        const int layer = 5;
        Square(Color.Red, 400);
        panel.Object.Layer = layer;
        GameLoop.Step();
        AssertColor(Color.Red, At(0f, 0f));
        Scenes.Find<Camera>()!.CullingMask = ~(1 << layer);
        GameLoop.Step();
        AssertColor(Color.Black, At(0f, 0f));
    }

    [Fact]
    public void Anchored_sides_follow_their_target()
    {
        var target = Square(Color.Red, 400, at: new(100f, 0f));
        var follower = Square(Color.Blue, 10);
        var resized = 0;
        follower.onChange = () => resized = follower.width;
        // The target reaches from -100 to 300 horizontally. The follower begins and ends 20 units within it, and covers its upper half.
        follower.SetAnchor(new() { Left = At(0f, 20), Right = At(1f, -20), Bottom = At(0.5f, 0), Top = At(1f, 0) });
        GameLoop.Step();
        Assert.Equal((400 - 2 * 20, 400 / 2, 400 - 2 * 20), (follower.width, follower.height, resized));
        Assert.Equal(new(100f, 100f, 0f), follower.Transform.LocalPosition);

        // The target becomes wider and moves to the centre.
        target.width = 600;
        target.Transform.LocalPosition = default;
        GameLoop.Step();
        Assert.Equal(600 - 2 * 20, follower.width);
        Assert.Equal(new(0f, 100f, 0f), follower.Transform.LocalPosition);

        // The right side of the follower moves to the middle of the target.
        follower.rightAnchor.relative = 0.5f;
        GameLoop.Step();
        Assert.Equal(600 / 2 - 2 * 20, follower.width);

        // The follower is inactive during a frame. When it is active again, it still follows the changes of the target.
        follower.Object.SetActive(false);
        GameLoop.Step();
        follower.Object.SetActive(true);
        target.width = 400;
        GameLoop.Step();
        Assert.Equal(400 / 2 - 2 * 20, follower.width);

        // Anchors a side at a share of the target's width or height, plus an offset in units.
        AnchoredRect.AnchorItemInfo At(float share, int offset) => new() { Anchor = target.Transform, dire = share, Offset = offset };
    }

    [Fact]
    public void Widget_that_is_anchored_to_the_screen_follows_the_window_size()
    {
        var edge = Square(Color.Red, 100);
        edge.leftAnchor.Set(panel.Transform, relative: 1f, absolute: -100);
        edge.rightAnchor.Set(panel.Transform, relative: 1f, absolute: 0);
        GameLoop.Step();
        // The screen is 2560 UI units wide, with its centre at 0. The widget is 100 units wide and ends at the right edge of the screen.
        Assert.Equal(2560f / 2f - 50f, edge.Transform.LocalPosition.X);

        // The window becomes twice as wide at the same height, and so does the screen in UI units.
        Window.Main!.Resize(Width * 2, Height);
        GameLoop.Step();
        Assert.Equal(2 * 2560f / 2f - 50f, edge.Transform.LocalPosition.X);
    }

    [Fact]
    public void Narrow_window_shows_the_full_width_of_the_reference_screen()
    {
        Window.Main!.Resize(100, 200);
        // The UI notices the new size at the end of the first frame, and is scaled in the second one.
        for (var i = 0; i < 2; i++) GameLoop.Step();
        // The window shows the reference width of 1080 units. It is twice as high as wide, so it shows a height of 2160 units.
        // The camera shows a height of two world units, so this is the scale of the UI.
        Assert.Equal(2f / 2160f, panel.Transform.WorldScale.X, 0.0000001f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Anchors_to_the_screen_or_its_camera_keep_clear_of_the_notch(bool onCamera)
    {
        KeyValueStore.Set("barRect", $$"""{ "left": 0, "right": 0, "top": {{Height / 4}}, "bottom": {{Height / 8}} }""");
        var screen = onCamera ? AddCamera().Transform : panel.Transform;
        var menu = Square(Color.Red, 100);
        menu.topAnchor.Set(screen, relative: 1f, absolute: 0);
        menu.bottomAnchor.Set(screen, relative: 0f, absolute: 0);
        menu.topAnchor.bSafeArea = menu.bottomAnchor.bSafeArea = true;
        GameLoop.Step();
        // The screen is 1920 UI units high. A quarter at the top and an eighth at the bottom stay free.
        Assert.Equal(1920 - 1920 / 4 - 1920 / 8, menu.height);
    }

    [Fact]
    public void Widgets_are_filled_again_only_when_they_change_not_when_their_panel_moves()
    {
        var fills = 0;
        var square = Square(Color.Red, 400);
        square.onFilled = (_, _, _, _, _) => fills++;
        GameLoop.Step();
        GameLoop.Step();

        panel.Transform.LocalPosition = new(500f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(1, fills);
        AssertColor(Color.Red, At(500f, 0f));

        square.width = 300;
        GameLoop.Step();
        Assert.Equal(2, fills);
    }

    [Fact]
    public void Exception_in_one_widget_does_not_affect_the_others()
    {
        Square(Color.Red, 400, at: new(-400f, 0f)).onFilled = (_, _, _, _, _) => throw new InvalidOperationException("broken");
        Square(Color.Blue, 400, at: new(400f, 0f), depth: 1);
        GameLoop.Step();
        AssertColor(Color.Black, At(-400f, 0f));
        AssertColor(Color.Blue, At(400f, 0f));
        Assert.Contains("broken", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void Missing_pictures_and_destroyed_targets_are_ignored_with_one_warning()
    {
        var warnings = new List<string>();
        Action<string, string, LogKind> listen = (text, _, _) => warnings.Add(text);
        Log.Entry += listen;

        // An image whose atlas has no picture of this name.
        var shader = KivuShaderLoader.LoadShader("Unlit/Transparent Colored");
        var atlas = new GameObject("icons").Add<PictureAtlas>(atlas => atlas.atlasMaterial = new(shader) { MainTexture = Texture2D.White });
        var unknown = new GameObject("unknown").Add<AtlasPicture>(sprite => (sprite.atlas, sprite.spriteName) = (atlas, "Lost"));
        unknown.Transform.SetParent(panel.Transform, keepWorld: false);

        // A widget that loses its texture, one that loses its anchor target, and one whose scale is zero.
        var bare = Square(Color.Red, 400);
        var texture = new Texture2D(4, 4);
        bare.mainTexture = texture;
        var target = Square(Color.Red, 100, at: new(800f, 0f));
        var follower = Square(Color.Blue, 0, at: new(500f, 0f));
        follower.leftAnchor.Set(target.Transform, relative: 0f, absolute: 0);
        var flat = Square(Color.Green, 100, at: new(-500f, 0f));
        flat.Transform.LocalScale = Vector3.Zero;
        GameLoop.Step();

        EngineObject.DestroyNow(texture);
        EngineObject.DestroyNow(target.Object);
        // The new colour makes the panel fill this widget again, now without its texture.
        bare.color = Color.Blue;
        // Setting a new name makes the image search for its picture again. Searching for "Lost" again must not cause a second warning.
        // The name "Gone" causes no warning either, because no frame is drawn while the image has this name.
        unknown.spriteName = "Gone";
        unknown.spriteName = "Lost";
        for (var i = 0; i < 3; i++)
        {
            unknown.FillAgain();
            follower.FillAgain();
            GameLoop.Step();
        }
        Log.Entry -= listen;
        // Only the missing picture "Lost" causes a warning, and only once.
        Assert.Single(warnings);
        Assert.Empty(unknown.geometry.verts);
    }
}
