namespace Trelm.Engine;

/// <summary>
/// Makes assets from files of one kind. All classes that implement this interface are found and used by themselves. They need a constructor
/// without parameters.
/// </summary>
public interface IImporter
{
    /// <summary>The name of this kind in the index of a bundle.</summary>
    string Kind { get; }

    /// <summary>The file extensions of this kind, in lower case and with their dot.</summary>
    IReadOnlyList<string> Extensions { get; }

    /// <summary>
    /// Decodes a file. This usually runs on another thread, so it must not use engine objects. It returns a function that makes the asset
    /// on the main thread. Both throw if the file is damaged, and can use <see cref="AssetFile.Fault"/> to name the line. The function
    /// returns null if the problem is in the log already.
    /// </summary>
    Func<EngineObject?> Read(AssetFile file);

    /// <summary>
    /// Returns an asset of this kind that comes with the engine, for files that refer to it by name instead of by path. Null if there is
    /// none.
    /// </summary>
    EngineObject? Find(string name) => null;
}
