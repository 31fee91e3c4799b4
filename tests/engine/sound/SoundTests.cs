using System.Buffers.Binary;
using static Trelm.Engine.Tests.Ear;

namespace Trelm.Engine.Tests;

public sealed class SoundTests : RunTest
{
    const int Rate = 44100;

    /// <summary>Amplitude of all test tones.</summary>
    const float Loud = 0.25f;

    /// <summary>Length of a frame in seconds.</summary>
    const float Frame = 0.1f;

    readonly Transform ear = new GameObject("ear").Transform;

    public SoundTests()
    {
        Sound.IsSilent = true;
        Sound.Listener = ear;
        GameLoop.Step(Frame);
    }

    /// <summary>Creates a sine tone.</summary>
    static SoundClip Tone(float seconds, float frequency = 441f, int channels = 1)
    {
        var samples = new short[(int)(seconds * Rate) * channels];
        for (var i = 0; i < samples.Length; i++)
        {
            var angle = i / channels * MathF.Tau * frequency / Rate;
            samples[i] = (short)(MathF.Sin(angle) * Loud * 32767f);
        }
        return new(samples, channels, Rate);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Sound_without_a_position_is_equally_loud_everywhere_and_ends(int channels)
    {
        ear.Position = new(1000f, 0f, 0f);
        // The sound lasts for 0.25 seconds, and each call of Hear for 0.1 seconds.
        var instance = new SoundEvent { Clip = Tone(0.25f, channels: channels) }.Create();
        instance.Start();
        var (left, right) = Hear();
        Assert.Equal(left, right, 0.01f);
        // A mono tone reaches each side with about 0.6 of its amplitude, and a stereo tone with all of it. After a loud test, both can be
        // slightly louder, because the limiter then raises the volume for a while.
        Assert.InRange(left, Loud * 0.5f, Loud * 1.25f);
        Hear();
        Assert.True(instance.IsPlaying);
        Hear();
        Hear();
        Assert.False(instance.IsPlaying);
        Assert.Equal((0f, 0f), Hear());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]     // Stereo recordings also come from a single position.
    public void Positional_sound_comes_from_its_direction_and_is_quieter_at_a_distance(int channels)
    {
        var clip = Tone(0.3f, channels: channels);
        var instance = new SoundEvent { Clip = clip, Positional = true, Near = 1f, Far = 41f, Loop = true }.Create();
        instance.Position = new(-5f, 0f, 0f);
        instance.Start();
        // OpenAL changes the volume gradually, so only the second frame after each change is measured.
        Hear();
        var (left, right) = Hear();
        Assert.True(left > 5f * right, $"{left} and {right}");
        // After turning around, the same position is on the right.
        ear.Euler = new(0f, 180f, 0f);
        Hear();
        var turned = Hear();
        Assert.True(turned.Right > 5f * turned.Left, $"{turned}");
        instance.Position = new(-21f, 0f, 0f);
        Hear();
        // The volume falls evenly from 1 at the distance 1 to 0 at the distance 41. So it was 0.9 at the distance 5, and is 0.5 now.
        Assert.Equal(left * 0.5f / 0.9f, Hear().Right, 0.02f);
        instance.Position = new(-50f, 0f, 0f);
        Hear();
        Assert.Equal((0f, 0f), Hear());
        Assert.True(instance.IsPlaying);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Long_sound_is_decoded_piece_by_piece_without_a_gap(bool loop)
    {
        var instance = new SoundEvent { Clip = Tone(5f), Loop = loop }.Create();
        instance.Start();
        // Wait for the other thread to decode the beginning.
        WaitFor(() => Hear(0.001f).Left > 0f);
        for (var time = Frame; time < 4.95f; time += Frame) Assert.InRange(Hear().Left, Loud * 0.5f, Loud * 1.1f);
        // After five seconds, only a looping sound goes on.
        for (var i = 0; i < 4; i++) Hear();
        Assert.Equal(loop, instance.IsPlaying);
        Assert.Equal(loop, Hear().Left > Loud * 0.5f);
        // The sound continues after a frame that was longer than the queued pieces.
        Hear(3f);
        Hear();
        Assert.Equal(loop, Hear().Left > Loud * 0.5f);
    }

    [Theory]
    [InlineData(100)]      // Only the first 100 bytes of the file are there.
    [InlineData(3900)]     // Only the end of the file is missing.
    public void Ogg_file_is_decoded_and_an_incomplete_one_is_logged(int length)
    {
        var file = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "sound", "tone.ogg"));
        using var reader = new VorbisSoundReader("tone", file);
        const int rate = 22050, sampleCount = rate / 2;
        Assert.Equal((1, rate, sampleCount), (reader.Channels, reader.Rate, reader.SampleCount));
        var samples = new short[20000];
        Assert.Equal(sampleCount, reader.Read(samples));
        // The file has a tone of 440 Hz for half a second, so the samples become positive 220 times.
        var rises = Enumerable.Range(1, sampleCount - 1).Count(i => samples[i - 1] < 0 && samples[i] >= 0);
        Assert.InRange(rises, 215, 225);
        reader.Rewind();
        Assert.Equal(sampleCount, reader.Read(samples));

        var errors = 0;
        Action<string, string, LogKind> count = (text, _, kind) => errors += kind == LogKind.Error ? 1 : 0;
        Log.Entry += count;
        var bundle = Path.GetTempFileName();
        var writer = new BundleWriter("sounds");
        writer.Add("assets/tone.ogg", file[..length]);
        writer.Write(bundle);
        var opened = Bundle.Open(bundle)!;
        Assert.Null(opened.Load<SoundClip>("assets/tone.ogg"));
        opened.Unload();
        Log.Entry -= count;
        File.Delete(bundle);
        Assert.Equal(1, errors);
    }

    [Fact]
    public void Buses_parameters_and_fading_change_the_volume()
    {
        var instance = new SoundEvent
        {
            Clip = Tone(1f), Loop = true, Bus = "bus:/SFX/Units", FadeOut = 0.4f,
            Parameters = [new() { Name = "UnitsCount", Value = 1f, Volume = new([new(0f, 0f), new(1f, 1f), new(2f, 0.5f)]) }],
        }.Create();
        instance.Start();
        Hear();
        var full = Hear().Left;
        var before = GC.GetAllocatedBytesForCurrentThread();
        // Setting a parameter allocates nothing. The event has no parameter "Speed".
        Assert.True(instance.SetParameter("UnitsCount", 2f) && !instance.SetParameter("Speed", 1f));
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        // For the value 2, the curve of the parameter halves the volume.
        Assert.Equal(0.5f * full, After(0f), 0.02f);
        instance.SetParameter("UnitsCount", 1f);
        SoundBus.Get("bus:/SFX").Volume = 0.5f;
        Assert.Equal(0.5f * full, After(0f), 0.02f);
        SoundBus.Get("bus:/").Muted = true;
        Assert.Equal(0f, After(0f));
        SoundBus.Get("bus:/").Muted = false;
        SoundBus.Get("bus:/SFX").Volume = 1f;
        Assert.Equal(full, After(0f), 0.02f);
        instance.Stop();
        // The sound takes 0.4 seconds to fade out, so it is still heard after a part of this time.
        Assert.InRange(After(0.1f), 0.1f * full, 0.8f * full);
        After(0.3f);
        Assert.False(instance.IsPlaying);

        // Returns the loudness after some time. OpenAL changes the volume gradually, so measure in the second frame.
        static float After(float seconds)
        {
            Hear(seconds);
            Hear(0.05f);
            return Hear(0.05f).Left;
        }
    }

    [Fact]
    public void Sound_card_is_found_under_any_number()
    {
        // Linux has a folder for each sound card, and a file with the list of all cards. The file exists even without a sound card.
        File.WriteAllText($"{Folder}/cards", "--- no soundcards ---");
        Assert.False(SoundDevice.HasCardIn(Folder));
        Directory.CreateDirectory($"{Folder}/card1");
        Assert.True(SoundDevice.HasCardIn(Folder));
    }

    [Fact]
    public void Mixing_frames_of_different_length_allocates_nothing()
    {
        Sound.Device.Step(Frame);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 1; i <= 10; i++) Sound.Device.Step(Frame * i / 10f);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void Sound_ends_when_its_clip_is_destroyed_and_an_unknown_path_plays_nothing()
    {
        var clip = Tone(1f);
        Sound.Table = new() { Events = [new() { Path = "event:/UI/Click", Clip = clip }] };
        // Upper and lower case are equal in the paths of sounds.
        var instance = Sound.Play("event:/UI/click")!;
        Assert.Equal(1f, instance.Event.Length, 0.001f);
        Hear();
        EngineObject.DestroyNow(clip);
        Hear();
        Assert.False(instance.IsPlaying);
        instance.Start();
        Assert.False(instance.IsPlaying);
        Assert.Null(Sound.Play("event:/UI/None"));
        Sound.Table = null;
    }

    [Fact]
    public void Sound_Play_plays_a_looping_sound_only_once()
    {
        Sound.Table = new() { Events = [new() { Path = "event:/engine", Clip = Tone(0.25f), Loop = true }] };
        Sound.Play("event:/engine");
        Hear();
        Assert.Single(Sound.Playing);
        // Sound.Play() plays the clip only once, although the sound has the setting "Loop". The clip lasts for 0.25 seconds, so it has
        // certainly ended after five frames of 0.1 seconds.
        for (var i = 0; i < 4; i++) Hear();
        Assert.Empty(Sound.Playing);
    }

    [Fact]
    public void Sounds_without_a_voice_end_at_the_same_time_as_the_others()
    {
        var tone = Tone(0.25f);
        // These are more sounds than there are voices.
        for (var i = 0; i < 300; i++) new SoundEvent { Clip = tone }.Create().Start();
        Hear();
        Assert.Equal(300, Sound.Playing.Count);
        // The tone lasts for 0.25 seconds. Together with the call above, Hear runs for 0.5 seconds, so all sounds have ended.
        for (var i = 0; i < 4; i++) Hear();
        Assert.Empty(Sound.Playing);
    }

    [Fact]
    public void Louder_sound_takes_the_voice_of_the_quietest_one_until_it_stops()
    {
        var faint = new SoundEvent { Clip = Tone(1f), Loop = true, Volume = 0.4f }.Create();
        faint.Start();
        // These sounds take all other voices. They count as loud, although a frequency of 0 makes them silent.
        SoundEvent silent = new() { Clip = Tone(1f, frequency: 0f), Loop = true };
        for (var i = 0; i < 127; i++) silent.Create().Start();
        // The faint sound is heard, with a volume of at most 0.4.
        Assert.InRange(After(), 0.2f * Loud, 0.4f * Loud);
        // One more sound needs the voice of the faint one, and gives it back at its end.
        var last = silent.Create();
        last.Start();
        Assert.Equal(0f, After());
        last.Stop();
        Assert.InRange(After(), 0.2f * Loud, 0.4f * Loud);

        // Returns the loudness after the last change. OpenAL changes the volume gradually, so measure in the second frame.
        static float After()
        {
            Hear();
            return Hear().Left;
        }
    }

    [Fact]
    public void At_most_three_instances_of_a_sound_are_heard_at_the_same_time_and_place()
    {
        SoundEvent bang = new() { Clip = Tone(1f), Positional = true, Near = 50f, Far = 60f, Volume = 0.2f };
        for (var i = 0; i < 30; i++) Start(default);
        // OpenAL changes the volume gradually, so measure in the second frame after each change.
        Hear();
        // Only three of the 30 instances are heard, because all start at the same time and place. Each has a volume of 0.2, and a mono tone
        // reaches each side with about 0.6 of its amplitude. Together, this is 3 * 0.2 * 0.6 = 0.36. All 30 would be ten times as loud.
        var three = Hear().Left;
        Assert.InRange(three, 0.3f * Loud, 0.6f * Loud);
        // An instance that starts later is heard as well, and so is one that is more than 5 units away. So there are five now.
        Start(default);
        Start(new(0f, 0f, 6f));
        Hear();
        // The waves of the new tones are shifted against those of the first three. So together they are not exactly 5/3 as loud.
        Assert.InRange(Hear().Left, 1.3f * three, 2f * three);

        void Start(Vector3 place)
        {
            var instance = bang.Create();
            instance.Position = place;
            instance.Start();
        }
    }

    [Theory]
    [InlineData(16, 2, 3)]
    [InlineData(8, 1, 3)]
    [InlineData(24, 1, 0)]      // Files of 24 bits are refused.
    public void Wave_files_of_8_and_16_bits_are_read(int bits, int channels, int sampleCount)
    {
        // The file has three samples for each channel.
        var data = new byte[bits / 8 * channels * 3];
        byte[] file =
        [
            .. "RIFF____WAVE"u8,
            // An unknown part with an odd length, which is followed by a padding byte.
            .. "odd "u8, 1, 0, 0, 0, 0, 0,
            // The format: uncompressed (1), the channels, 44100 samples per second (0xAC44), and the bits of each sample.
            .. "fmt "u8, 16, 0, 0, 0, 1, 0, (byte)channels, 0, 0x44, 0xAC, 0, 0, .. new byte[6], (byte)bits, 0,
            .. "data"u8, (byte)data.Length, 0, 0, 0, .. data,
        ];
        if (sampleCount == 0)
        {
            Assert.Contains("24 bits", Assert.Throws<InvalidDataException>(() => WaveFile.Read(file)).Message);
            return;
        }
        var (samples, readChannels, rate) = WaveFile.Read(file);
        Assert.Equal((sampleCount * channels, channels, 44100), (samples.Length, readChannels, rate));
        // When the length of the data is wrong, all data up to the end of the file is used.
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(file.Length - data.Length - 4), -1);
        Assert.Equal(sampleCount * channels, WaveFile.Read(file).Samples.Length);
        Assert.Throws<InvalidDataException>(() => WaveFile.Read("RIFF"u8));
    }
}
