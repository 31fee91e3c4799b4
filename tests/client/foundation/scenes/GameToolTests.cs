using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class GameToolTests : RunTest
{
    readonly GameObject root = new("root");

    [Theory]
    [InlineData(1536, "2KB")]
    [InlineData(2560, "2KB")]       // 2.5 is rounded to the even number.
    [InlineData(1048575, "1024KB")]
    [InlineData(1048576, "1MB")]
    public void Sizes_are_written_in_whole_units(ulong size, string shown)
    {
        Assert.Equal(shown, GameTool.GetSizeString(size));
        Assert.Equal(shown + "/s", GameTool.GetDownloadSpeed(size));
    }

    [Fact]
    public void All_objects_below_a_child_are_searched_before_the_next_child()
    {
        // Two objects have this name: one below the first child, and the second child itself.
        var deep = AddChild(AddChild(root, "first"), "wanted");
        AddChild(root, "wanted");
        Assert.Same(deep, GameTool.DfsFindObject(root.Transform, "wanted"));
        Assert.Equal("/wanted/first/root", GameTool.GetRootPathName(deep.Transform));
    }

    [Fact]
    public void A_new_child_is_reset_except_for_the_values_that_it_keeps()
    {
        var child = AddChild(root, "child").Transform;
        child.SetPlace(Vector3.One, Rotation.Euler(0f, 90f, 0f));
        child.LocalScale = new(2f);
        // The child keeps only its own scale.
        GameTool.SetChild(child, root.Transform, selfScale: true);
        Assert.Equal((Vector3.Zero, Quaternion.Identity, new Vector3(2f)), (child.LocalPosition, child.LocalRotation, child.LocalScale));
    }

    [Fact]
    public void A_behaviour_finds_objects_below_it_and_logs_missing_ones()
    {
        var panel = root.Add<GameBehaviour>();
        var camera = AddChild(AddChild(root, "a"), "b").Add<Camera>();
        Assert.Same(panel, panel.GetControl(typeof(GameBehaviour)));
        Assert.Same(camera, panel.GetControl<Camera>("a/b"));
        Assert.Same(camera, panel.GetControl("Camera", "b", root.Transform.Find("a")));
        Assert.Same(camera, panel.FindControl<Camera>("b"));
        Assert.Same(camera.Object, panel.GetControl("GameObject", "a/b"));
        // The object "a" exists, but has no camera. This is not an error.
        Assert.Null(panel.GetControl<Camera>("a"));
        Assert.Empty(Errors);

        // The object "c" does not exist. The second message names the object "root" instead, below which "c" was searched.
        Assert.Null(panel.GetControl(typeof(Camera), "c"));
        Assert.Null(panel.GetControl("Camera", "c"));
        Assert.Null(panel.FindControl<Camera>("c"));
        Assert.Equal(
            ["->GetControl<Camera> Error: c.\n", "->GetControl(Camera) Error: root.\n", "->FindControl<Camera> Error: c.\n"], Errors);
    }

    static GameObject AddChild(GameObject parent, string name)
    {
        GameObject child = new(name);
        child.Transform.SetParent(parent.Transform);
        return child;
    }
}
