namespace Trelm.Engine;

/// <summary>Where the files of a bundle lie. Any thread may read.</summary>
interface IFileSource : IDisposable
{
    /// <summary>The file or folder that holds them.</summary>
    string Place { get; }

    BundleIndex Index { get; }
    byte[] Read(string path);
}
