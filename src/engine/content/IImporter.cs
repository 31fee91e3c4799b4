namespace Trelm.Engine;

/// <summary>
/// Turns the files of one kind into assets. Every class that implements this is found by itself and needs a constructor without parameters.
/// </summary>
public interface IImporter
{
    /// <summary>What bundles call this kind.</summary>
    string Kind { get; }

    /// <summary>The file endings of this kind, in lower case with their dot.</summary>
    IReadOnlyList<string> Extensions { get; }

    /// <summary>
    /// Decodes a file, usually on another thread, where no engine object may be touched. What it returns makes the asset from that, on the main thread.
    /// Both throw where the file is damaged; <see cref="AssetFile.Fault"/> names the place. Null says that the fault is in the log already.
    /// </summary>
    Func<EngineObject?> Read(AssetFile file);

    /// <summary>An asset of this kind that comes with the engine, for references by name instead of by path.</summary>
    EngineObject? Find(string name) => null;
}
