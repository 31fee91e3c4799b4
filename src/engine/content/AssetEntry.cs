using System.Text.Json;

namespace Trelm.Engine;

/// <summary>One line of a bundle's list: an asset's path, in lower case with extension, and what it is.</summary>
/// <param name="Kind">Names the <see cref="IImporter"/> that reads it.</param>
/// <param name="Options">What the importer is told beside the file itself.</param>
/// <param name="Name">The asset's name where it is not simply its file's.</param>
public sealed record AssetEntry(string Path, string Kind, JsonElement? Options = null, string? Name = null);
