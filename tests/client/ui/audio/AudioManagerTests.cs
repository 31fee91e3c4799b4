using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests which sounds play. The output is silent.</summary>
public class AudioManagerTests : RunTest
{
    const string Click = "event:/UI/click", Engine = "event:/SFX/engine", March = "event:/Music/march", Waltz = "event:/Music/waltz";

    /// <summary>Id of the first instance of each sound. The same sound can play several times at once.</summary>
    const int FirstSound = 0;

    readonly AudioManager audio;

    /// <summary>Defines four sounds: a click, an engine and two pieces of music.</summary>
    public AudioManagerTests()
    {
        Sound.IsSilent = true;
        // Forget stored settings, because they could mute the sounds.
        KeyValueStore.Clear();
        audio = new GameObject("sounds").Add<AudioManager>();
        audio.Setup();
        // This clip lasts for a tenth of a second.
        const int SamplesPerSecond = 44100;
        var clip = new SoundClip(new short[SamplesPerSecond / 10], channels: 1, SamplesPerSecond);
        Sound.Table = new()
        {
            Events =
            [
                new() { Path = Click, Clip = clip },
                new() { Path = Engine, Clip = clip, Loop = true, Positional = true },
                new() { Path = March, Clip = clip, Loop = true },
                new() { Path = Waltz, Clip = clip, Loop = true },
            ],
        };
        // The tests have no content, so Setup() has logged that it cannot load the table of sounds.
        Errors.Clear();
    }

    [Fact]
    public void Sound_id_is_reused_after_the_sound_has_ended()
    {
        // The ids of a sound count from 0.
        const int Single = 0, Loop = 1, NoSound = -1;
        Assert.Equal(Single, audio.Play2D(Click, isLoop: false, volume: 1f));
        Assert.Equal(Loop, audio.Play2D(Click, isLoop: true, volume: 1f));

        // The click lasts for a tenth of a second. After 0.18 seconds, only the loop is still playing.
        for (var i = 0; i < 6; i++) GameLoop.Step(0.03f);
        Assert.Equal((false, true), (audio.IsPlaying(Click, Single), audio.IsPlaying(Click, Loop)));
        // The next click gets the id that is free again.
        Assert.Equal(Single, audio.Play2D(Click, isLoop: false, volume: 1f));

        // Stop() always returns the id for no sound, which callers store instead of the old id. A sound that does not exist also gets it.
        Assert.Equal(NoSound, audio.Stop(Click, Loop));
        Assert.False(audio.IsPlaying(Click, Loop));
        Assert.Equal(NoSound, audio.Play2D("event:/nothing", isLoop: false, volume: 1f));
    }

    [Fact]
    public void Preloaded_sound_is_not_decoded_again_when_it_plays()
    {
        // Preload a click that lasts for one second.
        const int SamplesPerSecond = 44100;
        var samples = new short[SamplesPerSecond];
        Sound.Table = new() { Events = [new() { Path = Click, Clip = new(samples, channels: 1, SamplesPerSecond) }] };
        var loading = AudioManager.LoadSounds();
        WaitFor(() => loading.IsCompleted);

        // Decoding would allocate two bytes for each sample. Playing allocates much less.
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        audio.Play2D(Click, isLoop: false, volume: 1f);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - allocatedBefore, 0, samples.Length);
    }

    /// <summary>The stored number is 1 when only music is on, and 2 when only effects are on.</summary>
    [Theory]
    [InlineData(null, 1f, 1f)]
    [InlineData(2, 0f, 1f)]
    [InlineData(1, 1f, 0f)]
    public void Stored_settings_mute_music_and_effects(int? stored, float music, float effects)
    {
        if (stored is { } setting) KeyValueStore.Set("LocalUserSetting", setting);
        audio.Setup();
        Assert.Equal((music, effects), (SoundBus.Get("bus:/Music").Level, SoundBus.Get("bus:/UI").Level));
    }

    [Fact]
    public void Troop_sound_plays_until_its_last_figure_stops()
    {
        var sounds = new TroopAudioMgr();
        sounds.Init(new CombatTroopIns());
        const uint FirstFigure = 7, SecondFigure = 8, Attacker = 9;
        // If each figure had a sound of its own, the second one would get the next id.
        const int SecondSound = FirstSound + 1;
        // Two figures share one sound. A figure that is added twice counts once.
        foreach (var figure in (uint[])[FirstFigure, SecondFigure, SecondFigure]) sounds.AddMoving(Engine, figure);
        Assert.Equal((true, false), (audio.IsPlaying(Engine, FirstSound), audio.IsPlaying(Engine, SecondSound)));

        // Removing a figure twice also counts once, so the second figure still makes the sound.
        sounds.RemoveMoving(FirstFigure);
        sounds.RemoveMoving(FirstFigure);
        Assert.True(audio.IsPlaying(Engine, FirstSound));
        sounds.RemoveMoving(SecondFigure);
        Assert.False(audio.IsPlaying(Engine, FirstSound));

        // The sound of an attack also ends when the sounds of the troop are destroyed.
        sounds.AddAttack(Engine, Attacker);
        Assert.Equal((1, true), (sounds.GetAttackNum(), audio.IsPlaying(Engine, FirstSound)));
        sounds.Destroy();
        Assert.Equal((0, false), (sounds.GetAttackNum(), audio.IsPlaying(Engine, FirstSound)));
    }

    [Fact]
    public void Music_continues_until_it_has_to_change()
    {
        // The music player belongs to the root of the user interface, so there is none without this root.
        audio.SwitchMusic(March, isJustSwitch: false);
        Assert.Null(audio.MusicPlayer);
        new GameObject("UI").Add<ScreenRoot>();
        audio.SwitchMusic(March, isJustSwitch: false);
        var music = audio.MusicPlayer!;
        var first = music.EventInstance!;

        // The march goes on, and the waltz is only stored for the next start of the music.
        audio.SwitchMusic(Waltz, isJustSwitch: false);
        Assert.Equal((first, true, Waltz), (music.EventInstance, first.IsPlaying, music.Event));

        // With isJustSwitch, the music changes at once.
        audio.SwitchMusic(Waltz, isJustSwitch: true);
        Assert.Equal((Waltz, false), (music.EventInstance!.Event.Path, first.IsPlaying));

        // A panel can play its music while it is open, and stop it when it closes.
        var panel = new GameObject("panel");
        panel.Add<UIEnableMusicController>(static added =>
        {
            added.musicEvtPath = March;
            added.PlayEvent = UIEnableMusicController.MusicPlayerEvent.Enable;
            added.StopEvent = UIEnableMusicController.MusicPlayerEvent.Disable;
        });
        Assert.True(music.IsPlaying());
        panel.SetActive(false);
        Assert.False(music.IsPlaying());
        panel.SetActive(true);
        Assert.Equal(March, music.EventInstance!.Event.Path);

        // Another panel with the same music does not start it again.
        var playing = music.EventInstance;
        new GameObject("another").Add<UIEnableMusicController>(static added =>
        {
            added.musicEvtPath = March;
            added.PlayEvent = UIEnableMusicController.MusicPlayerEvent.Enable;
        });
        Assert.Same(playing, music.EventInstance);

        // A button can change the music, too.
        var button = new GameObject("button");
        button.Add<UIButtonMusicController>(static music => music.musicEvtPath = Waltz);
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(Waltz, music.EventInstance!.Event.Path);
    }

    [Fact]
    public void Typed_texts_and_appearing_panels_play_sounds()
    {
        // A text that appears letter by letter sounds like typing.
        new GameObject("text").Add<UITweenText>(static text => text.m_eventPath = Click).ResetText("Hello");
        GameLoop.Step(0.3f);
        Assert.True(audio.IsPlaying(Click, FirstSound));

        // A sound with the type JustOnce plays only for the first panel that opens.
        Assert.True(OpeningPanelPlaysSound(UIEnablePanelSFX.PlayType.JustOnce));
        Assert.False(OpeningPanelPlaysSound(UIEnablePanelSFX.PlayType.JustOnce));
        Assert.True(OpeningPanelPlaysSound(UIEnablePanelSFX.PlayType.EveryTime));

        // Opens a panel whose sound plays once or every time, and returns true when the sound plays.
        bool OpeningPanelPlaysSound(UIEnablePanelSFX.PlayType type)
        {
            audio.ClearAll();
            new GameObject("panel").Add<UIEnablePanelSFX>(panel =>
            {
                panel.EventPath = Click;
                panel.playType = type;
            });
            return audio.IsPlaying(Click, FirstSound);
        }
    }

    /// <summary>Each control has a sound of its own, a fallback, and two additional sounds, "on" and "off".</summary>
    [Theory]
    [InlineData(UIButtonSFX.ButtonType.Button, false, "own,on,off")]        // A button plays its own sound and all additional ones.
    [InlineData(UIButtonSFX.ButtonType.Toggle, true, "own,on")]             // A toggle plays only the additional sound of its new state.
    [InlineData(UIButtonSFX.ButtonType.Toggle, false, "own,off")]
    [InlineData(UIButtonSFX.ButtonType.Tab, false, "fallback")]             // A tab plays only the fallback.
    [InlineData(UIButtonSFX.ButtonType.ItemIcon, false, "on,off")]          // The icon of an item plays only the additional sounds.
    public void Type_of_a_button_decides_its_click_sounds(UIButtonSFX.ButtonType type, bool isOn, string played)
    {
        var button = new GameObject("button");
        button.Add<UIButtonSFX>(SetSounds);

        // The click switches the toggle, so it starts in the opposite state.
        button.Add<ToggleButton>().value = !isOn;
        MethodCalls.Notify(button, "OnClick");
        // A toggle plays its sounds in the next frame, when its new state is known.
        GameLoop.Step(0.03f);

        // The sounds of the button do not exist, so the error messages tell which of them it has tried to play.
        Assert.Equal(played.Split(',').Select(path => $"There is no sound '{path}'."), Errors);

        // Buttons and toggles of a canvas are no widgets. They call the listeners that the component has added.
        Errors.Clear();
        if (type == UIButtonSFX.ButtonType.Button)
        {
            var push = new GameObject("push").Add<CanvasButton>();
            push.Object.Add<UIButtonSFX>(SetSounds);
            GameLoop.Step(0.03f);
            push.Clicked.Invoke();
            Assert.Equal("There is no sound 'own'.", Errors[0]);
        }
        if (type != UIButtonSFX.ButtonType.Toggle) return;
        var plain = new GameObject("plain").Add<CanvasToggle>();
        plain.Object.Add<UIButtonSFX>(SetSounds);
        GameLoop.Step(0.03f);
        plain.IsOn = true;
        Assert.Equal(["There is no sound 'own'.", "There is no sound 'on'."], Errors);

        void SetSounds(UIButtonSFX sounds)
        {
            sounds.type = type;
            sounds.EventPath = "own";
            // Despite its name, this is the sound for controls that have no other sound.
            sounds.ColorOverrideEventPath = "fallback";
            // For a toggle, the condition names the state after the click, in upper or lower case.
            sounds.SFXList =
            [
                new() { Condition = "true", EventPath = "on" },
                new() { Condition = "False", EventPath = "off" },
                // A sound without a path is ignored.
                new() { Condition = isOn.ToString() },
            ];
        }
    }

    [Theory]
    [InlineData(50f)]
    [InlineData(90f)]
    public void Sound_listener_is_above_the_ground_in_the_middle_of_the_picture(float slope)
    {
        const float CameraX = 100f, CameraHeight = 30f, CameraZ = 5f;
        var camera = new GameObject("camera").Add<Camera>();
        camera.IsMain = true;
        camera.Transform.Position = new(CameraX, CameraHeight, CameraZ);
        // The camera looks along the negative x axis, and down by this angle.
        camera.Transform.Euler = new(slope, -90f, 0f);
        GameLoop.Step(0.03f);
        // This is where the camera's direction meets the ground. The listener is above it, at two thirds of the camera's height.
        var groundX = CameraX - CameraHeight / MathF.Tan(slope * Maths.DegToRad);
        Vector3 expected = new(groundX, CameraHeight * 2f / 3f, CameraZ);
        Assert.Equal(0f, Vector3.Distance(expected, Sound.Listener!.Position), 0.01f);
    }
}
