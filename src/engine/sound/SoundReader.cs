namespace Trelm.Engine;

/// <summary>Reads a recording piece by piece, as 16-bit samples for each channel in turn.</summary>
abstract class SoundReader : IDisposable
{
    /// <summary>Gives the number of samples read, 0 at the end.</summary>
    public abstract int Read(Span<short> samples);

    /// <summary>Begins anew.</summary>
    public abstract void Rewind();

    public virtual void Dispose() { }
}
