namespace Trelm.Engine;

/// <summary>The files of a bundle. Can be used on any thread.</summary>
interface IFileSource : IDisposable
{
    /// <summary>The path of the file or folder that contains the files.</summary>
    string Place { get; }

    BundleIndex Index { get; }

    /// <summary>Returns the content of a file. Throws if the file is missing or damaged.</summary>
    byte[] Read(string path);
}
