namespace Trelm.Engine;

/// <summary>Where the files of a bundle lie. Any thread may read.</summary>
interface IFileSource : IDisposable
{
    BundleIndex Index { get; }
    byte[] Read(string path);
}
