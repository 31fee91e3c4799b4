using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>A clip in the mixer's memory; deleted between frames, also when its owner was only forgotten.</summary>
sealed unsafe class SoundBuffer : IDisposable
{
    readonly SoundDevice device;

    public SoundBuffer(SoundDevice device, ReadOnlySpan<short> samples, int channels, int rate)
    {
        this.device = device;
        uint id;
        alGenBuffers(1, &id);
        Id = id;
        fixed (short* start = samples) alBufferData(id, channels == 1 ? Mono16 : Stereo16, start, samples.Length * sizeof(short), rate);
    }

    ~SoundBuffer() => device?.Discard(Id);

    public uint Id { get; }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.Discard(Id);
    }
}
