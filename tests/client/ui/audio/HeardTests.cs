using Trelm.Battle;
using Trelm.UI;
using static Trelm.Engine.Tests.Ear;

namespace Trelm.Tests;

/// <summary>The direction and the loudness of sounds for a player whose camera is in the middle of the map.</summary>
public sealed class HeardTests : RunTest
{
    const string Engine = "event:/SFX/engine";

    /// <summary>The side from which a sound comes.</summary>
    enum Side { Silence, Left, Right }

    static readonly Vector3 left = new(-5f, 0f, 0f), right = new(5f, 0f, 0f);

    readonly AudioManager audio;

    /// <summary>Defines the hum of an engine, which is the only sound of these tests.</summary>
    public HeardTests()
    {
        Sound.IsSilent = true;
        audio = new GameObject("sounds").Add<AudioManager>();
        audio.Setup();
        // The engine hums for a second, and starts again. It is twice as loud for two figures as for one.
        // A wave of the hum takes about 100 of the 44100 samples per second.
        var hum = new short[44100];
        for (var i = 0; i < hum.Length; i++) hum[i] = (short)(MathF.Sin(i * 0.0628f) * 8000f);
        Sound.Table = new()
        {
            Events =
            [
                new()
                {
                    Path = Engine, Clip = new(hum, 1, 44100), Loop = true, Positional = true,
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
        sounds.AddMoving(Engine, 7);
        Assert.Equal(Side.Left, HeardSide());

        // The engine is twice as loud for two figures as for one. The change can be heard from the next frame on, so skip one.
        var volumeOfOne = Hear().Left;
        sounds.AddMoving(Engine, 8);
        Hear();
        Assert.Equal(volumeOfOne * 2f, Hear().Left, 0.02f);

        sounds.UpdatePos(right);
        Assert.Equal(Side.Right, HeardSide());
        sounds.Destroy();
        Assert.Equal(Side.Silence, HeardSide());

        // The sound starts again with one figure, not with the number of figures that it had before. It comes from the troop on the left.
        sounds.AddMoving(Engine, 9);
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
        // The sound event is twice as loud for two units as for one.
        var volume = StartMusic(1f);
        Assert.True(volume > 0.01f);
        Assert.Equal(volume * 2f, StartMusic(2f), 0.02f);

        // Starts the music for a number of units, and returns its volume in the left ear.
        static float StartMusic(float unitCount)
        {
            Sound.StopAll();
            new GameObject("music").Add<MusicPlayer>(music =>
            {
                music.Event = Engine;
                music.PlayEvent = EmitterGameEvent.ObjectStart;
                music.Params = [new() { Name = "UnitsCount", Value = unitCount }];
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
