using System.Text.Json;

namespace Trelm.Engine;

/// <summary>An entry in the index of a bundle: which file contains an asset, and how to read it.</summary>
/// <param name="Path">The path of the file in the bundle, in lower case and with its extension.</param>
/// <param name="Kind">The kind of file, which selects the <see cref="IImporter"/> that reads it.</param>
/// <param name="Options">Settings for the importer, or null for its default settings.</param>
/// <param name="Name">The name of the asset, if it differs from that of its file.</param>
public sealed record AssetEntry(string Path, string Kind, JsonElement? Options = null, string? Name = null);
