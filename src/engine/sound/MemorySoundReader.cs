namespace Trelm.Engine;

/// <summary>Reads a recording whose decoded samples are in memory.</summary>
sealed class MemorySoundReader(short[] samples) : SoundReader
{
    int position;

    public override int Read(Span<short> target)
    {
        var piece = samples.AsSpan(position, Math.Min(target.Length, samples.Length - position));
        piece.CopyTo(target);
        position += piece.Length;
        return piece.Length;
    }

    public override void Rewind() => position = 0;
}
