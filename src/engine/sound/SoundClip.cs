namespace Trelm.Engine;

/// <summary>A recorded sound.</summary>
public sealed class SoundClip : EngineObject
{
    short[]? samples;
    SoundBuffer? buffer;

    /// <param name="samples">One for each channel in turn.</param>
    public SoundClip(short[] samples, int channels, int rate)
    {
        if (channels is not (1 or 2)) throw new ArgumentException($"A sound has one channel or two, not {channels}.");
        (this.samples, Channels, Rate, SampleCount) = (samples, channels, rate, samples.Length / channels);
    }

    public int Channels { get; }
    public int Rate { get; }

    /// <summary>Samples of each channel.</summary>
    public int SampleCount { get; }

    /// <summary>In seconds.</summary>
    public float Length => SampleCount / (float)Rate;

    internal uint Buffer
    {
        get
        {
            if (buffer is not null) return buffer.Id;
            buffer = new(Sound.Device, samples, Channels, Rate);
            samples = null;
            return buffer.Id;
        }
    }

    protected override void OnRelease()
    {
        Sound.Silence(this);
        buffer?.Dispose();
        samples = null;
    }
}
