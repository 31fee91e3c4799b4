using System.Collections.Concurrent;

namespace Trelm.Engine;

/// <summary>A shader value's name as a number that stays the same for the run; made from either. -1 means "not asked" and is ignored everywhere.</summary>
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
