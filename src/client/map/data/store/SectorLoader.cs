namespace Trelm.Map;

/// <summary>Finds, reads and writes the files of a map.</summary>
public class SectorLoader : IDisposable
{
    public virtual void Dispose() { }
}
