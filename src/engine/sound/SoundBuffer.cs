using static Trelm.Engine.OpenAl;

namespace Trelm.Engine;

/// <summary>
/// Decoded samples in the memory of OpenAL. They are deleted between two frames, even when their owner was garbage collected without a call
/// to <see cref="Dispose"/>.
/// </summary>
sealed unsafe class SoundBuffer : IDisposable
{
    readonly SoundDevice device;

    public SoundBuffer(SoundDevice device)
    {
        this.device = device;
        uint id;
        alGenBuffers(1, &id);
        Id = id;
    }

    ~SoundBuffer() => device?.Discard(Id);

    /// <summary>Number by which OpenAL identifies the buffer.</summary>
    public uint Id { get; }

    /// <summary>Replaces the content of the buffer by samples in the format of the clip.</summary>
    public void Fill(ReadOnlySpan<short> samples, SoundClip clip)
    {
        var format = clip.Channels == 1 ? Mono16 : Stereo16;
        fixed (short* start = samples) alBufferData(Id, format, start, samples.Length * sizeof(short), clip.Rate);
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.Discard(Id);
    }
}
