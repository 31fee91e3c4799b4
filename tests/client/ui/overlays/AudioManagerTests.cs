using Trelm.Content;
using Trelm.UI;

namespace Trelm.Tests;

public class AudioManagerTests : RunTest
{
    const string Click = "event:/UI/click";

    readonly AudioManager audio;

    public AudioManagerTests()
    {
        Sound.IsSilent = true;
        KeyValueStore.Clear();
        audio = new GameObject("sounds").Add<AudioManager>();
        Sound.Table = new() { Events = [new() { Path = Click, Clip = new SoundClip(new short[4410], 1, 44100) }] };
    }

    [Fact]
    public void A_number_is_free_again_when_its_sound_has_ended()
    {
        Assert.Equal((0, 1), (audio.Play2D(Click, false, 1f), audio.Play2D(Click, true, 1f)));
        for (var i = 0; i < 6; i++) GameLoop.Step(0.03f);
        Assert.Equal((false, true), (audio.IsPlaying(Click, 0), audio.IsPlaying(Click, 1)));
        Assert.Equal(0, audio.Play2D(Click, false, 1f));
        Assert.Equal(-1, audio.Stop(Click, 1));
        Assert.False(audio.IsPlaying(Click, 1));
        Assert.Equal(-1, audio.Play2D("event:/nothing", false, 1f));
    }

    [Theory]
    [InlineData(null, 1f, 1f)]
    [InlineData(2, 0f, 1f)]
    [InlineData(1, 1f, 0f)]
    public void The_stored_switches_silence_music_and_effects(int? stored, float music, float effects)
    {
        if (stored is { } setting) KeyValueStore.Set("LocalUserSetting", setting);
        audio.LoadConfig();
        Assert.Equal((music, effects), (SoundBus.Get("bus:/Music").Level, SoundBus.Get("bus:/UI").Level));
    }
}
