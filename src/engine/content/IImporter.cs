namespace Trelm.Engine;

/// <summary>
/// Makes assets from files of one kind. Every class that implements this interface is found automatically. It needs a constructor without
/// parameters.
/// </summary>
public interface IImporter
{
    /// <summary>The name of the kind of asset that this importer reads, as it is written in the index of a bundle.</summary>
    string Kind { get; }

    /// <summary>The extensions of the files that this importer reads, in lower case and with their dot.</summary>
    IReadOnlyList<string> Extensions { get; }

    /// <summary>
    /// Decodes a file and returns a function that makes the asset. The decoding can run on any thread, so it must not use engine objects,
    /// while the returned function runs on the main thread. Both throw an exception if the file is damaged, and can make it with <see
    /// cref="AssetFile.Fault"/> to report the line. The function returns null if it has already logged the problem.
    /// </summary>
    Func<EngineObject?> Read(AssetFile file);

    /// <summary>
    /// Returns an asset that is built into the engine. Files refer to such assets by a name instead of a path. Null if there is none.
    /// </summary>
    EngineObject? Find(string name) => null;
}
