namespace Trelm.Engine;

/// <summary>Reads the files of a bundle. Any thread may use this.</summary>
interface IFileSource : IDisposable
{
    /// <summary>The path of the file or folder that contains the files.</summary>
    string Place { get; }

    BundleIndex Index { get; }
    byte[] Read(string path);
}
