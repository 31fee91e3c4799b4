using Trelm.Battle;
using Trelm.UI;
using static Trelm.Engine.Tests.Ear;

namespace Trelm.Tests;

/// <summary>Tests from where and how loud sounds are heard by a player whose camera is in the middle of the map.</summary>
public sealed class HeardTests : RunTest
{
    const string Engine = "event:/SFX/engine";

    /// <summary>The side from which a sound comes.</summary>
    enum Side { Silence, Left, Right }

    /// <summary>Positions to the left and to the right of the player.</summary>
    static readonly Vector3 left = new(-5f, 0f, 0f), right = new(5f, 0f, 0f);

    readonly AudioManager audio;

    /// <summary>Defines the hum of an engine, which is the only sound of these tests.</summary>
    public HeardTests()
    {
        Sound.IsSilent = true;
        audio = new GameObject("sounds").Add<AudioManager>();
        audio.Setup();
        // The engine hums for a second, and starts again. It is twice as loud for two figures as for one.
        const int SamplesPerSecond = 44100;
        var hum = new short[SamplesPerSecond];
        // A wave of the hum takes about 100 samples, because 100 * 0.0628 is 2 * pi.
        for (var i = 0; i < hum.Length; i++) hum[i] = (short)(MathF.Sin(i * 0.0628f) * 8000f);
        Sound.Table = new()
        {
            Events =
            [
                new()
                {
                    Path = Engine, Clip = new(hum, channels: 1, SamplesPerSecond), Loop = true, Positional = true,
                    Parameters = [new() { Name = "UnitsCount", Value = 1f, Volume = Curve.Straight((1f, 0.5f), (2f, 1f)) }],
                },
            ],
        };
    }

    [Fact]
    public void Troop_sound_comes_from_its_position_and_is_louder_for_more_figures()
    {
        var troop = new CombatTroopIns();
        troop.SetPosition(left);
        var sounds = new TroopAudioMgr();
        sounds.Init(troop);
        const uint FirstFigure = 7, SecondFigure = 8, ThirdFigure = 9;
        sounds.AddMoving(Engine, FirstFigure);
        Assert.Equal(Side.Left, HeardSide());

        // The engine is twice as loud for two figures as for one. The change can be heard from the next frame on, so skip one.
        var volumeOfOne = Hear().Left;
        sounds.AddMoving(Engine, SecondFigure);
        Hear();
        Assert.Equal(volumeOfOne * 2f, Hear().Left, 0.02f);

        // The sound moves with the troop, until the sounds of the troop are destroyed.
        sounds.UpdatePos(right);
        Assert.Equal(Side.Right, HeardSide());
        sounds.Destroy();
        Assert.Equal(Side.Silence, HeardSide());

        // The sound starts again with one figure, not with the number of figures that it had before. It comes from the troop on the left.
        sounds.AddMoving(Engine, ThirdFigure);
        Hear();
        Assert.Equal(volumeOfOne, Hear().Left, 0.02f);

        // All sounds can be muted, and they end when the AudioManager is destroyed.
        audio.SetMute(true);
        Assert.Equal(Side.Silence, HeardSide());
        audio.SetMute(false);
        Assert.Equal(Side.Left, HeardSide());
        EngineObject.DestroyNow(audio.Object);
        Assert.Equal(Side.Silence, HeardSide());
    }

    [Fact]
    public void Effect_sound_plays_at_its_position_while_the_effect_is_active()
    {
        var effect = new GameObject("effect");
        effect.Transform.Position = left;
        effect.Add<aurqLiteEmitter>(emitter => emitter.path = Engine);
        for (var i = 0; i < 2; i++)
        {
            // The object of an effect comes from a pool and is activated again for its next use.
            effect.SetActive(false);
            Assert.Equal(Side.Silence, HeardSide());
            effect.SetActive(true);
            // In the second round, the effect is where it ended in the first one: on the right.
            Assert.Equal(i == 0 ? Side.Left : Side.Right, HeardSide());
            effect.Transform.Position = right;
            Assert.Equal(Side.Right, HeardSide());
        }
    }

    [Fact]
    public void Sound_of_a_scene_object_moves_with_the_object()
    {
        var thing = new GameObject("thing");
        thing.Transform.Position = left;
        thing.Add<DirectPlaySceneSFX>(static sound =>
        {
            sound.eventPath = Engine;
            sound.isLoop = true;
            sound.isMovePos = true;
        });
        Assert.Equal(Side.Left, HeardSide());
        thing.Transform.Position = right;
        Assert.Equal(Side.Right, HeardSide());
    }

    [Fact]
    public void Music_starts_with_its_object_and_uses_the_set_parameters()
    {
        // The only sound of these tests also serves as the music. Its parameter "UnitsCount" changes its volume: the sound is twice as loud
        // for the value 2 as for 1.
        var volume = VolumeOfNewMusic(unitsCount: 1f);
        Assert.True(volume > 0.01f);
        Assert.Equal(volume * 2f, VolumeOfNewMusic(unitsCount: 2f), 0.02f);

        // Starts the music with a value for its parameter, and returns how loud the left ear hears it.
        static float VolumeOfNewMusic(float unitsCount)
        {
            Sound.StopAll();
            new GameObject("music").Add<MusicPlayer>(music =>
            {
                music.Event = Engine;
                music.PlayEvent = EmitterGameEvent.ObjectStart;
                music.Params = [new() { Name = "UnitsCount", Value = unitsCount }];
            });
            // The music can be heard from the next frame on, so skip this one.
            Hear();
            return Hear().Left;
        }
    }

    /// <summary>Returns the side on which the player hears a sound.</summary>
    static Side HeardSide()
    {
        // A change can be heard from the next frame on, so skip this one.
        Hear();
        var heard = Hear();
        if (heard.Left + heard.Right < 0.001f) return Side.Silence;
        return heard.Left > heard.Right ? Side.Left : Side.Right;
    }
}
