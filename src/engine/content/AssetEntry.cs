using System.Text.Json;

namespace Trelm.Engine;

/// <summary>An entry in the index of a bundle: the path of an asset, in lower case with extension, and how to read it.</summary>
/// <param name="Kind">The kind of file, which selects the <see cref="IImporter"/> that reads it.</param>
/// <param name="Options">Settings for the importer, if it has any.</param>
/// <param name="Name">The name of the asset, if it differs from that of its file.</param>
public sealed record AssetEntry(string Path, string Kind, JsonElement? Options = null, string? Name = null);
