namespace Trelm.Engine;

/// <summary>Reads a recording piece by piece, as 16-bit samples. With two channels, left and right samples alternate.</summary>
abstract class SoundReader : IDisposable
{
    /// <summary>Reads the next samples and returns their number, or 0 at the end.</summary>
    public abstract int Read(Span<short> samples);

    /// <summary>Goes back to the beginning of the recording.</summary>
    public abstract void Rewind();

    public virtual void Dispose() { }
}
