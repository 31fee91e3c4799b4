namespace Trelm.Engine;

/// <summary>Finds types of the engine and the game by their names without namespace, as content files use them.</summary>
static class TypeNames
{
    static readonly Lock gate = new();
    static readonly string engine = typeof(TypeNames).Assembly.GetName().Name!;
    static ILookup<string, Type> byName = null!;
    static int loaded = 1, seen;

    static TypeNames() => AppDomain.CurrentDomain.AssemblyLoad += static (_, _) => Interlocked.Increment(ref loaded);

    static ILookup<string, Type> ByName
    {
        get
        {
            lock (gate)
            {
                if (Volatile.Read(ref loaded) is var now && now == seen) return byName;
                seen = now;
                return byName = AppDomain.CurrentDomain.GetAssemblies()
                    .Where(assembly => assembly == typeof(TypeNames).Assembly || !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(other => other.Name == engine))
                    .SelectMany(assembly => assembly.GetTypes()).Where(type => type is { IsClass: true, IsAbstract: false, IsGenericTypeDefinition: false })
                    .ToLookup(type => type.Name);
            }
        }
    }

    public static IEnumerable<Type> Implementing(Type kind) => ByName.SelectMany(types => types).Where(kind.IsAssignableFrom);

    /// <summary>
    /// Returns the type with this name that is derived from <paramref name="kind"/>. If several have the same name, the file has to write
    /// more of the full name, as much as is needed to tell them apart.
    /// </summary>
    public static Type Find(string name, Type kind)
    {
        var bare = name[(name.LastIndexOfAny(['.', '+']) + 1)..];
        Type? found = null;
        foreach (var type in ByName[bare])
        {
            if (!kind.IsAssignableFrom(type) || !IsEnd(type.FullName!, name)) continue;
            if (found != null) throw new InvalidDataException($"'{name}' can be {found.FullName} or {type.FullName}: write more of the name");
            found = type;
        }
        return found ?? throw new InvalidDataException($"there is no {kind.Name} named '{name}'");
    }

    static bool IsEnd(string full, string name) =>
        full.EndsWith(name, StringComparison.Ordinal) && (full.Length == name.Length || full[^(name.Length + 1)] is '.' or '+');
}
