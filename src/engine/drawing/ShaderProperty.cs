using System.Collections.Concurrent;

namespace Trelm.Engine;

/// <summary>
/// The name of a shader property, stored as a number for fast access. Converts implicitly from the name or from the number, which stays the
/// same until the program ends. The number -1 stands for no property and is ignored everywhere.
/// </summary>
public readonly struct ShaderProperty
{
    static readonly ConcurrentDictionary<string, int> ids = new();

    // PERF: a stored delegate, so that looking up an id allocates nothing.
    static readonly Func<string, int> createId = static _ => Interlocked.Increment(ref lastId);
    static int lastId = -1;

    internal readonly int Number;

    ShaderProperty(int number) => Number = number;

    /// <summary>Returns the number for a name. Unknown names get the next free number.</summary>
    public static int Id(string name) => ids.GetOrAdd(name, createId);

    public static implicit operator ShaderProperty(int id) => new(id);
    public static implicit operator ShaderProperty(string name) => new(Id(name));
}
