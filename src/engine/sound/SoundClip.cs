namespace Trelm.Engine;

/// <summary>A recorded sound. A short one is decoded as a whole, at the latest when it is first heard, a long one while it plays.</summary>
public sealed class SoundClip : EngineObject
{
    /// <summary>In seconds; decoding as much at once is not noticed.</summary>
    const float LongestWhole = 4f;

    readonly Func<SoundReader> open;
    readonly Lazy<SoundBuffer> buffer;

    /// <param name="samples">One for each channel in turn.</param>
    public SoundClip(short[] samples, int channels, int rate) : this(() => new MemorySoundReader(samples), channels, rate, samples.Length / channels) { }

    internal SoundClip(Func<SoundReader> open, int channels, int rate, int sampleCount)
    {
        if (channels is not (1 or 2)) throw new ArgumentException($"A sound has one channel or two, not {channels}.");
        (this.open, Channels, Rate, SampleCount) = (open, channels, rate, sampleCount);
        buffer = new(Decode);
    }

    public int Channels { get; }
    public int Rate { get; }

    /// <summary>Samples of each channel.</summary>
    public int SampleCount { get; }

    /// <summary>In seconds.</summary>
    public float Length => SampleCount / (float)Rate;

    internal bool IsLong => Length > LongestWhole;

    /// <summary>The whole sound in the mixer's memory; whichever thread asks first decodes it.</summary>
    internal SoundBuffer Buffer => buffer.Value;

    internal SoundReader Open() => open();

    protected override void OnRelease()
    {
        Sound.Silence(this);
        if (buffer.IsValueCreated) buffer.Value.Dispose();
    }

    SoundBuffer Decode()
    {
        var samples = new short[SampleCount * Channels];
        using var reader = open();
        var count = reader.Read(samples);
        var made = new SoundBuffer(Sound.Device);
        made.Fill(samples.AsSpan(0, count), this);
        return made;
    }
}
