namespace Trelm.Engine.Tests;

public class TemplateTests : ContentFixture
{
    public enum Mood { Calm, Angry }

    /// <summary>A record inside a component.</summary>
    public class Badge
    {
        public string Text = "";
        public Color Tint;
        public List<Badge> Below = [];
    }

    /// <summary>A component with fields of all types that templates can set.</summary>
    public class Gadget : Component
    {
        public float Size = 1f;
        public Mood Mood;
        public Vector2 Offset;
        public Vector3 Aim;
        public Color Tint;
        public Rect Area;
        public Curve? Fade;
        public Gradient? Glow;
        public List<Badge> Badges = [];
        public int[] Numbers = [];
        public int Layers;
        public Gadget? Partner;
        public GameObject? Panel;
        public TextAsset? Story;
        [Serialised("secret")] int hidden = 1;
        public int Hidden => hidden;
    }

    /// <summary>A template that uses every form in which values can be written.</summary>
    const string Whole = """
        // Comments and trailing commas are allowed.
        {
          "name": "Whole",
          "layer": 5,
          "position": [1, 2, 3],
          "rotation": [0, 90, 0],
          "scale": 2,
          "Gadget": {
            "size": 2.5, "Mood": "angry", "Offset": [3, 4], "Aim": 7, "Tint": "#FF8000", "Area": [1, 2, 30, 40], "secret": 42,
            "Fade": [[0, 0], [1, 10], [2, 0]],
            "Glow": ["#FFFFFF", "#FFFFFF00"],
            "Badges": [{ "Text": "first", "Tint": "#00FF00" }, { "Text": "second", "Below": [{ "Text": "third" }] }],
            "Numbers": [1, 2, 3],
            "Partner": "Inner", "Panel": "Left/Inner",
            "Story": "./story.txt",
          },
          "children": {
            "Left": {
              "active": false,
              "children": { "Inner": { "Gadget": { "enabled": false, "Partner": "Whole", "Panel": "." } } },
            },
            "Right": { "Gadget": [{ "Size": 1 }, { "Size": 2 }] },
          },
        }
        """;

    [Fact]
    public void Template_contains_everything_that_its_file_describes()
    {
        var bundle = Open("a", ("assets/ui/whole.prefab", Whole), ("assets/ui/story.txt", "once upon a time"));
        var copy = GameObject.Copy(bundle.Load<GameObject>("Assets/UI/Whole.prefab")!);
        Assert.Empty(Errors);

        // Compare with the text of the template above.
        var gadget = copy.Get<Gadget>()!;
        Assert.Equal(("Whole(Clone)", 5), (copy.Name, copy.Layer));
        Assert.Equal((new Vector3(1, 2, 3), new Vector3(2, 2, 2)), (copy.Transform.LocalPosition, copy.Transform.LocalScale));
        Assert.Equal(90f, copy.Transform.LocalEuler.Y, 3);
        Assert.Equal((2.5f, Mood.Angry, new Vector2(3, 4), new Vector3(7, 7, 7), new Rect(1, 2, 30, 40), 42),
            (gadget.Size, gadget.Mood, gadget.Offset, gadget.Aim, gadget.Area, gadget.Hidden));
        Assert.Equal("(1, 0.502, 0, 1)", gadget.Tint.ToString());
        // Halfway between two keys, a curve and a gradient have the average of their values.
        Assert.Equal(5f, gadget.Fade!.Evaluate(0.5f), 4);
        Assert.Equal(0.5f, gadget.Glow!.Evaluate(0.5f).A, 4);
        Assert.Equal(["first", "second"], gadget.Badges.Select(badge => badge.Text));
        Assert.Equal("third", gadget.Badges[1].Below[0].Text);
        Assert.Equal([1, 2, 3], gadget.Numbers);
        Assert.Equal("once upon a time", gadget.Story!.Text);

        // References by name lead to the objects of the copy.
        var left = copy.Transform.Find("Left")!.Object;
        var inner = gadget.Partner!;
        Assert.Equal((false, 5, false), (left.ActiveSelf, left.Layer, inner.Enabled));
        Assert.Same(inner.Object, gadget.Panel);
        Assert.Same(inner.Object, inner.Panel);
        Assert.Same(gadget, inner.Partner);
        var rightGadgets = new List<Gadget>();
        copy.Transform.Find("Right")!.Object.GetAll(rightGadgets);
        Assert.Equal([1f, 2f], rightGadgets.Select(right => right.Size));
    }

    [Fact]
    public void Changes_to_an_included_template_affect_only_this_copy()
    {
        var bundle = Open("a",
            ("assets/button.prefab", """
                { "Gadget": { "Size": 1, "Partner": "Label" }, "children": { "Label": { "Gadget": { "Size": 2 } } } }
                """),
            ("assets/panel.prefab", """
                { "children": [
                    { "name": "Ok", "template": "./button.prefab", "Gadget": { "Numbers": [9] },
                      "children": { "Label": { "Gadget": { "Size": 3 } }, "Icon": {} } },
                    { "name": "Ok", "template": "./button.prefab" } ] }
                """));
        var panel = bundle.Load<GameObject>("assets/panel.prefab")!;
        var first = panel.Transform.Child(0).Get<Gadget>()!;
        var second = panel.Transform.Child(1).Get<Gadget>()!;
        // The first copy has numbers of its own, a changed label and a second child. The second copy is like the included template.
        Assert.Equal((1f, 9, 3f, 2), (first.Size, first.Numbers[0], first.Partner!.Size, first.Transform.ChildCount));
        Assert.Equal((0, 2f, 1), (second.Numbers.Length, second.Partner!.Size, second.Transform.ChildCount));
    }

    [Theory]
    [InlineData("{\n \"Gadget\": { \"Sise\": 1 } }", "line 2: Gadget has no 'Sise'")]
    [InlineData("{\n\n \"Gadgett\": {} }", "line 3: there is no Component named 'Gadgett'")]
    [InlineData("{ \"Gadget\": { \"Size\":\n \"big\" } }", "line 2: 'big' is not a valid Single")]
    [InlineData("{ \"Gadget\": { \"Partner\": \"Nobody\" } }", "no Gadget is named 'Nobody'")]
    [InlineData("{ \"layer\": \"Attic\" }", "there is no layer 'Attic'")]
    [InlineData("{\n \"layer\": 32 }", "line 2: there is no layer '32'")]
    [InlineData("{ \"Gadget\": {\n \"Fade\": { \"wrap\": \"Loop\" } } }", "line 2: ")]
    [InlineData("{ \"children\": {\n \"a\": }", "line 2: ")]
    [InlineData("{ \"template\": \"./broken.prefab\" }", "it refers to itself")]
    public void Mistake_in_a_template_is_logged_with_file_and_line(string text, string report)
    {
        var bundle = Open("a", ("assets/broken.prefab", text), ("assets/good.txt", "fine"));
        Assert.Null(bundle.Load<GameObject>("assets/broken.prefab"));
        Assert.Contains("'assets/broken.prefab'", Errors[0]);
        Assert.Contains(report, Errors[0]);
        Assert.NotNull(bundle.Load<TextAsset>("assets/good.txt"));
    }

    [Fact]
    public void Invalid_text_and_missing_templates_are_logged_once_with_their_line()
    {
        // The byte 0xFF never occurs in a valid UTF-8 text.
        var invalidText = "{\n \"Gadget\": {} }"u8.ToArray().Append((byte)0xFF).ToArray();
        Assert.Null(Open("a", ("assets/a.prefab", invalidText)).Load<GameObject>("assets/a.prefab"));
        Assert.Null(Open("b", ("assets/b.prefab", "{\n \"template\": \"./gone.prefab\" }")).Load<GameObject>("assets/b.prefab"));
        Assert.Equal(2, Errors.Count);
        Assert.All(Errors, error => Assert.Contains("line 2: ", error));
    }

    [Fact]
    public void Field_stays_null_when_its_asset_is_missing()
    {
        var bundle = Open("a", ("assets/a.prefab", """{ "Gadget": { "Story": "./gone.txt", "Size": 3 } }"""));
        Assert.Equal((null, 3f), (bundle.Load<Gadget>("assets/a.prefab")!.Story, bundle.Load<Gadget>("assets/a.prefab")!.Size));
        Assert.Contains("'assets/gone.txt'", Assert.Single(Errors));
    }

    [Fact]
    public void Fields_can_refer_to_curve_files_and_to_layers_by_name()
    {
        const int sky = 3, sea = 4;
        Engine.Layers.Define(sky, "Sky");
        Engine.Layers.Define(sea, "Sea");
        var bundle = Open("a",
            ("assets/a.prefab", """{ "Gadget": { "Fade": "./ease.curve", "Layers": ["Sky", "Sea"] } }"""),
            ("assets/ease.curve", "[[0, 0], [1, 4]]"));
        var gadget = bundle.Load<Gadget>("assets/a.prefab")!;
        // A list of layers becomes their mask. The curve goes from 0 to 4.
        Assert.Equal((1 << sky | 1 << sea, 2f), (gadget.Layers, gadget.Fade!.Evaluate(0.5f)));
        Assert.Same(bundle.Load<CurveAsset>("assets/ease.curve")!.Curve, gadget.Fade);
    }

    [Fact]
    public void Scene_in_an_open_bundle_is_found_by_its_file_name()
    {
        Open("a", ("assets/scenes/Village.zorab", """
            { "objects": { "Well": { "Gadget": { "Partner": "House" } }, "House": { "Gadget": {} } } }
            """));
        Scenes.Load("Village");
        GameLoop.Step();
        Assert.Equal("House", Scenes.FindObject("Well")!.Get<Gadget>()!.Partner!.Name);
    }
}
