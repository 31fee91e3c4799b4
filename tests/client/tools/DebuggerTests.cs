using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>Tests the debugging panel and its drop-down lists, and other tools for developers.</summary>
public sealed class DebuggerTests : RunTest
{
    /// <summary>Height of the buttons, and of each entry in a drop-down list.</summary>
    const float Row = 20f;

    /// <summary>Shows two drop-down lists next to each other.</summary>
    sealed class Panel : Component
    {
        public readonly GUIComboBoxEnum Rate = new(typeof(MobileDebugger.FPSMode));
        public readonly GUIComboBox Letter = new(["a", "b"]);
        public int chosenRate = 30, chosenLetter;

        public (bool Rate, bool Letter) AreOpen => (Rate.isClickedComboButton, Letter.isClickedComboButton);

        protected internal override void OnGui()
        {
            chosenRate = Rate.Show(new(0f, 0f, 50f, Row), chosenRate);
            chosenLetter = Letter.Show(new(60f, 0f, 50f, Row), chosenLetter);
        }
    }

    [Fact]
    public void Only_one_drop_down_list_is_open_and_selecting_an_entry_closes_it()
    {
        // The left list contains the frame rates 15, 30, 60 and 250, and the right one the letters a and b.
        const float rateX = 10f, letterX = 70f;
        const int button = 0, firstEntry = 1, secondEntry = 2, thirdEntry = 3;
        Gui.Start();
        var panel = new GameObject("panel").Add<Panel>();

        // An open list shows three entries below its button.
        TapRow(rateX, button);
        Assert.Equal(((true, false), (1 + 3) * Row), (panel.AreOpen, panel.Rate.GetHeight(Row)));

        // Opening the other list closes this one.
        TapRow(letterX, button);
        Assert.Equal((false, true), panel.AreOpen);

        // Selecting an entry closes the list. The list of letters returns the index of the entry. The list of frame rates returns the rate.
        TapRow(letterX, secondEntry);
        Assert.Equal((1, (false, false)), (panel.chosenLetter, panel.AreOpen));
        TapRow(rateX, button);
        TapRow(rateX, firstEntry);
        Assert.Equal((15, (false, false)), (panel.chosenRate, panel.AreOpen));

        // Dragging up by one row scrolls to the last entry, and the list stays open until an entry is selected.
        TapRow(rateX, button);
        Drag(rateX, thirdEntry * Row, down: -Row);
        Assert.Equal((15, (true, false)), (panel.chosenRate, panel.AreOpen));
        TapRow(rateX, thirdEntry);
        Assert.Equal((250, (false, false)), (panel.chosenRate, panel.AreOpen));

        static void TapRow(float x, int row) => Tap(x, row * Row + Row / 2f);
    }

    [Fact]
    public void Panel_changes_settings_of_the_game_and_does_not_react_while_it_is_hidden()
    {
        var light = new GameObject("light").Add<Light>();
        var debugger = new GameObject("debugger").Add<MobileDebugger>();
        GameLoop.Step();
        debugger.ChangeFPSMode(MobileDebugger.FPSMode.FPS_60);
        debugger.ChangeTextureQuality(MobileDebugger.TextureQuality.Half_Res);
        Assert.Equal((60, (int)MobileDebugger.TextureQuality.Half_Res), (App.TargetFrameRate, Texture.SkippedMipLevels));

        // The sizes of the panel are made for a screen of 360 by 640 units. Compute how many pixels a unit has on this screen.
        var unit = MathF.Min(Screen.Width / 360f, Screen.Height / 640f);
        // Open the panel by its headline, and switch the light off.
        Tap(50f * unit, 50f * unit);
        TapLighting();
        Assert.False(light.Object.ActiveSelf);

        // The A key hides the panel, so another tap in the same place does not switch the light on again.
        Input.Feed(InputEvent.KeyDown(Key.A));
        GameLoop.Step();
        Input.Feed(InputEvent.KeyUp(Key.A));
        GameLoop.Step();
        TapLighting();
        Assert.False(light.Object.ActiveSelf);

        // Taps the "Lighting" toggle. In the first row of the panel, it comes after three others, which have a gap of 2 pixels behind them.
        void TapLighting()
        {
            const float panelLeft = 45f, otherToggles = 50f + 50f + 60f, middleOfToggle = 20f, middleOfFirstRow = 72f;
            Tap((panelLeft + otherToggles + middleOfToggle) * unit + 3f * 2f, middleOfFirstRow * unit);
        }
    }

    [Theory]
    [InlineData(0.05f, false)]      // Less than the threshold of 0.1 pixels in each frame, although it adds up to more.
    [InlineData(0.5f, true)]
    public void Touch_counts_as_moved_only_if_it_moves_far_enough_in_one_frame(float distancePerFrame, bool hasMoved)
    {
        var test = new GameObject("touch").Add<TestUI>();
        const float start = 9f;
        Input.Feed(InputEvent.TouchDown(0, new(start, start)));
        for (var frame = 1; frame < 10; frame++)
        {
            GameLoop.Step();
            Input.Feed(InputEvent.TouchMove(0, new(start + frame * distancePerFrame, start)));
        }
        Assert.Equal((true, hasMoved), (test.m_pressed, test.m_moved));
    }

    [Fact]
    public void Objects_in_the_loaded_scenes_are_counted_by_name()
    {
        _ = new GameObject("Tank");
        new GameObject("Tank").SetActive(false);
        // The engine adds "(Clone)" to the name of each copied object.
        _ = new GameObject("Tank(Clone)");
        new GameObject("Tank(Clone)(Clone)").Add<ParticleSystem>();
        SceneCensus.Write(Folder);
        // A line contains the name, the number of objects, and how many of them are active. The first file lists the scene's
        // own objects, the second file copies, and the third file all objects with particles.
        Assert.Equal("Tank,2,1", Read("SceneObjects"));
        Assert.Equal("Tank,2,2", Read("InstantiatedObjects"));
        Assert.Equal("Tank,1,1", Read("Particles"));

        string Read(string name) => File.ReadAllText($"{Folder}/{name}.csv").Trim();
    }

    /// <summary>Taps a point on the screen. The coordinates start at the top left.</summary>
    static void Tap(float x, float y) => Drag(x, y, down: 0f);

    /// <summary>Touches a point on the screen, and drags it down by a distance.</summary>
    static void Drag(float x, float y, float down) => Finger.Drag(new(x, Screen.Height - y), new(x, Screen.Height - y - down));
}
