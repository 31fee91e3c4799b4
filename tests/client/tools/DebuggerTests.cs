using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>Tests the debugging panel and its drop-down lists, and other tools for developers.</summary>
public sealed class DebuggerTests : RunTest
{
    /// <summary>Height of a row in a drop-down list.</summary>
    const float Row = 20f;

    /// <summary>Shows two drop-down lists next to each other.</summary>
    sealed class Panel : Component
    {
        public readonly GUIComboBoxEnum Rate = new(typeof(MobileDebugger.FPSMode));
        public readonly GUIComboBox Letter = new(["a", "b"]);
        public int chosenRate = 30, chosenLetter;

        public (bool, bool) AreOpen => (Rate.isClickedComboButton, Letter.isClickedComboButton);

        protected internal override void OnGui()
        {
            chosenRate = Rate.Show(new(0f, 0f, 50f, Row), chosenRate);
            chosenLetter = Letter.Show(new(60f, 0f, 50f, Row), chosenLetter);
        }
    }

    [Fact]
    public void Only_one_drop_down_list_is_open_and_selecting_an_entry_closes_it()
    {
        Gui.Start();
        var panel = new GameObject("panel").Add<Panel>();
        Tap(10f, 10f);
        Assert.Equal(((true, false), Row * 4f), (panel.AreOpen, panel.Rate.GetHeight(Row)));
        Tap(70f, 10f);
        Assert.Equal((false, true), panel.AreOpen);
        Tap(70f, Row * 2f + 10f);
        Assert.Equal((1, (false, false)), (panel.chosenLetter, panel.AreOpen));
        Tap(10f, 10f);
        Tap(10f, Row + 10f);
        Assert.Equal((15, (false, false)), (panel.chosenRate, panel.AreOpen));

        // Dragging scrolls to the last entry, and the list stays open until an entry is selected.
        Tap(10f, 10f);
        Drag(10f, Row * 3f, -Row);
        Assert.Equal((15, (true, false)), (panel.chosenRate, panel.AreOpen));
        Tap(10f, Row * 3f + 10f);
        Assert.Equal((250, (false, false)), (panel.chosenRate, panel.AreOpen));
    }

    [Fact]
    public void Panel_changes_settings_of_the_game_and_does_not_react_while_it_is_hidden()
    {
        var light = new GameObject("light").Add<Light>();
        var debugger = new GameObject("debugger").Add<MobileDebugger>();
        GameLoop.Step();
        debugger.ChangeFPSMode(MobileDebugger.FPSMode.FPS_60);
        debugger.ChangeTextureQuality(MobileDebugger.TextureQuality.Half_Res);
        Assert.Equal((60, 1), (App.TargetFrameRate, Texture.MasterLimit));
        // Open the panel by its headline. The "Lighting" toggle is the last one in the first row, after three others and their gaps.
        var unit = MathF.Min(Screen.Width / 360f, Screen.Height / 640f);
        Tap(50f * unit, 50f * unit);
        TapLighting();
        Assert.False(light.Object.ActiveSelf);
        Input.Feed(InputEvent.KeyDown(Key.A));
        GameLoop.Step();
        Input.Feed(InputEvent.KeyUp(Key.A));
        GameLoop.Step();
        TapLighting();
        Assert.False(light.Object.ActiveSelf);

        void TapLighting() => Tap(225f * unit + 6f, 72f * unit);
    }

    [Theory]
    [InlineData(0.05f, false)]      // In each frame, the movement is too small.
    [InlineData(0.5f, true)]
    public void Touch_counts_as_moved_only_if_it_moves_far_enough_in_one_frame(float distancePerFrame, bool hasMoved)
    {
        var test = new GameObject("touch").Add<TestUI>();
        Input.Feed(InputEvent.TouchDown(0, new(9f, 9f)));
        for (var i = 1; i < 10; i++)
        {
            GameLoop.Step();
            Input.Feed(InputEvent.TouchMove(0, new(9f + i * distancePerFrame, 9f)));
        }
        Assert.Equal((true, hasMoved), (test.m_pressed, test.m_moved));
    }

    [Fact]
    public void Objects_in_the_loaded_scenes_are_counted_by_name()
    {
        _ = new GameObject("Tank");
        new GameObject("Tank").SetActive(false);
        _ = new GameObject("Tank(Clone)");
        new GameObject("Tank(Clone)(Clone)").Add<ParticleSystem>();
        SceneCensus.Write(Folder);
        Assert.Equal("Tank,2,1", Read("SceneObjects"));
        Assert.Equal("Tank,2,2", Read("InstantiatedObjects"));
        Assert.Equal("Tank,1,1", Read("Particles"));

        string Read(string name) => File.ReadAllText($"{Folder}/{name}.csv").Trim();
    }

    /// <summary>Taps a point on the screen. The coordinates start at the top left.</summary>
    static void Tap(float x, float y) => Drag(x, y, 0f);

    /// <summary>Touches a point on the screen, and drags it down by a distance.</summary>
    static void Drag(float x, float y, float down) => Finger.Drag(new(x, Screen.Height - y), new(x, Screen.Height - y - down));
}
