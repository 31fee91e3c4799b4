using Trelm.Battle;
using Trelm.UI;
using static Trelm.Engine.Tests.Ear;

namespace Trelm.Tests;

/// <summary>What a player hears of the world, from the middle of the map.</summary>
public sealed class HeardTests : RunTest
{
    const string Engine = "event:/SFX/engine";

    static readonly Vector3 left = new(-5f, 0f, 0f), right = new(5f, 0f, 0f);

    readonly AudioManager audio;

    public HeardTests()
    {
        Sound.IsSilent = true;
        audio = new GameObject("sounds").Add<AudioManager>();
        audio.Setup();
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
    public void A_troop_is_heard_where_it_is_and_the_louder_the_more_move()
    {
        var troop = new CombatTroopIns();
        troop.SetPosition(left);
        var sounds = new TroopAudioMgr();
        sounds.Init(troop);
        sounds.AddMoving(Engine, 7);
        Assert.Equal(-1, Side());
        var one = Hear().Left;
        sounds.AddMoving(Engine, 8);
        Hear();
        Assert.Equal(one * 2f, Hear().Left, 0.02f);
        sounds.UpdatePos(right);
        Assert.Equal(1, Side());
        sounds.Destroy();
        Assert.Equal(0, Side());
        // the next one doesn't take over how many there were
        sounds.AddMoving(Engine, 9);
        Hear();
        Assert.Equal(one, Hear().Left, 0.02f);
        audio.SetMute(true);
        Assert.Equal(0, Side());
        audio.SetMute(false);
        Assert.Equal(-1, Side());
        EngineObject.DestroyNow(audio.Object);
        Assert.Equal(0, Side());
    }

    [Fact]
    public void An_effect_is_heard_where_it_is_while_it_lasts()
    {
        var effect = new GameObject("effect");
        effect.Transform.Position = left;
        effect.Add<aurqLiteEmitter>(emitter => emitter.path = Engine);
        for (var i = 0; i < 2; i++)
        {
            // another use of it from its pool is heard again
            effect.SetActive(false);
            Assert.Equal(0, Side());
            effect.SetActive(true);
            Assert.Equal(i == 0 ? -1 : 1, Side());
            effect.Transform.Position = right;
            Assert.Equal(1, Side());
        }
    }

    [Fact]
    public void A_thing_of_the_scene_is_heard_wherever_it_goes()
    {
        var thing = new GameObject("thing");
        thing.Transform.Position = left;
        thing.Add<DirectPlaySceneSFX>(sound => (sound.eventPath, sound.isLoop, sound.isMovePos) = (Engine, true, true));
        Assert.Equal(-1, Side());
        thing.Transform.Position = right;
        Assert.Equal(1, Side());
    }

    [Fact]
    public void Music_begins_with_its_object_and_as_its_template_says()
    {
        var one = Begin(1f);
        Assert.True(one > 0.01f);
        Assert.Equal(one * 2f, Begin(2f), 0.02f);

        static float Begin(float count)
        {
            Sound.StopAll();
            new GameObject("music").Add<MusicPlayer>(music =>
                (music.Event, music.PlayEvent, music.Params) = (Engine, EmitterGameEvent.ObjectStart, [new() { Name = "UnitsCount", Value = count }]));
            Hear();
            return Hear().Left;
        }
    }

    /// <summary>-1 from the left, 1 from the right, 0 for silence.</summary>
    static int Side()
    {
        // what has just changed is heard from the next frame on
        Hear();
        var heard = Hear();
        return heard.Left + heard.Right < 0.001f ? 0 : heard.Left > heard.Right ? -1 : 1;
    }
}
