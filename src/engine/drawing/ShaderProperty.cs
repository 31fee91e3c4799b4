using System.Collections.Concurrent;

namespace Trelm.Engine;

/// <summary>
/// The name of a shader property, stored as a number for fast access. Converts implicitly from the name or from the number, which stays the
/// same until the program ends. The number -1 stands for no property and is ignored everywhere.
/// </summary>
public readonly struct ShaderProperty
{
    static readonly ConcurrentDictionary<string, int> ids = new();
    static readonly Func<string, int> next = static _ => Interlocked.Increment(ref last);
    static int last = -1;

    internal readonly int Number;

    ShaderProperty(int number) => Number = number;

    public static int Id(string name) => ids.GetOrAdd(name, next);

    public static implicit operator ShaderProperty(int id) => new(id);
    public static implicit operator ShaderProperty(string name) => new(Id(name));
}
