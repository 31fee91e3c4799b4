using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests numbers that are made of pictures. The digits are 10 × 20 units large, and the comma is half as wide.</summary>
public class UINumSpriteTests : DrawingTest
{
    readonly WidgetPanel panel = new GameObject("panel").Add<WidgetPanel>();
    readonly UINumSprite number;

    public UINumSpriteTests()
    {
        string[] names = [.. "0123456789,".Select(character => "digit" + character)];
        var config = new GameObject("config").Add<UINumSpriteConfig>();
        config.newSpriteNames = names;
        config.mAtlas = config.Object.Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Texture")) { MainTexture = new Texture2D(110, 20) };
            atlas.entries =
            [
                .. names.Select(static (name, i) => new AtlasEntry
                {
                    name = name,
                    x = i * 10,
                    width = name.EndsWith(',') ? 5 : 10,
                    height = 20,
                }),
            ];
        });
        number = new GameObject("number").Add<UINumSprite>(number => (number.mConfig, number.mDigitSize) = (config, 20));
        number.Transform.SetParent(panel.Transform, keepWorld: false);
        number.SetSize(100, 20);
    }

    /// <summary>Returns the x position of the left side of each character.</summary>
    float[] Lefts()
    {
        GameLoop.Step();
        return [.. number.geometry.verts.Where((_, i) => i % 4 == 0).Select(corner => corner.X)];
    }

    [Fact]
    public void Characters_are_equally_wide_and_scaled_down_to_the_widget()
    {
        // Two digits with 10 units and a comma with 5 units are 25 units wide together. Each character gets a third of this width.
        number.intValue = "1,2";
        Assert.Equal([-12.5f, -12.5f + 25f / 3f, -12.5f + 50f / 3f], Lefts(), (a, b) => MathF.Abs(a - b) < 0.01f);

        // Each character has four vertices, so those of the comma begin at index 4. Its picture comes after the ten digits, at 100 of the
        // 110 pixels of the texture.
        Assert.Equal(100f / 110f, number.geometry.uvs[4].X, 0.001f);

        // A character without a picture, such as the minus, is drawn as 0, whose picture is the first one.
        number.intValue = "-";
        Assert.Equal([-5f], Lefts());
        Assert.Equal(0f, number.geometry.uvs[0].X);

        // Twenty digits need 200 units, but the widget is 100 units wide. So they are drawn at half their size, and are only 10 units high
        // instead of 20.
        number.intValue = "11112222333344445555";
        Assert.Equal((20, -50f), (Lefts().Length, Lefts()[0]));
        Assert.Equal(10f, number.geometry.verts[1].Y - number.geometry.verts[0].Y, 0.01f);

        // Two digits with a gap of 4 units are 24 units wide, and end at the right side of the widget, at 50.
        (number.mAlignment, number.mDigitOffset, number.intValue) = (LabelAlignment.Right, 4, "12");
        Assert.Equal([50f - 24f, 50f - 10f], Lefts());
    }

    [Fact]
    public void Number_of_free_size_is_as_wide_as_its_digits_and_anchored_widgets_follow()
    {
        var frame = new GameObject("frame");
        frame.Transform.SetParent(panel.Transform, keepWorld: false);
        var back = frame.Add<TexturePicture>();
        back.leftAnchor.Set(number.Transform, relative: 0f, absolute: 0);
        back.rightAnchor.Set(number.Transform, relative: 1f, absolute: 0);
        number.isFreeSize = true;

        // Four digits with 10 units and a comma with 5 units are 45 units wide.
        number.intValue = "1,234";
        Assert.Equal(45, number.width);
        Assert.Equal([-22.5f, -12.5f, -7.5f, 2.5f, 12.5f], Lefts());
        Assert.Equal(45, back.width);
    }
}
