using System.Collections;

namespace Trelm.Scripts;

/// <summary>
/// Lets scripts look up single entries of a dictionary by their id. PERF: If the dictionary itself were passed, all of it would be copied
/// into a Lua table each time.
/// </summary>
[Exposed]
public sealed class ScriptRegistry
{
    readonly IDictionary entries;

    [NotExposed] public ScriptRegistry(IDictionary entries) => this.entries = entries;

    public int Count => entries.Count;
    public uint[] Ids => [.. entries.Keys.Cast<uint>()];

    /// <summary>
    /// Returns the entry with this id, or nil if there is none. A dictionary inside the dictionary is returned as another registry.
    /// </summary>
    public object? Get(uint id) => entries[id] is IDictionary inner ? new ScriptRegistry(inner) : entries[id];
}
