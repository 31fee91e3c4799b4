using System.Collections;

namespace Trelm.Scripts;

/// <summary>A dictionary by id that scripts look into where it is: a table would be a copy of it all at every look.</summary>
[Exposed]
public sealed class ScriptRegistry
{
    readonly IDictionary entries;

    [NotExposed] public ScriptRegistry(IDictionary entries) => this.entries = entries;

    public int Count => entries.Count;
    public uint[] Ids => [.. entries.Keys.Cast<uint>()];

    /// <summary>What has this id, which may be a further registry; nil for none.</summary>
    public object? Get(uint id) => entries[id] is IDictionary inner ? new ScriptRegistry(inner) : entries[id];
}
