using System.Reflection;

namespace Trelm.Engine;

/// <summary>Finds types of the engine and the game by their names without namespace, as content files use them.</summary>
static class TypeNames
{
    static readonly Lock typesLock = new();
    static readonly Assembly engine = typeof(TypeNames).Assembly;
    static readonly string engineName = engine.GetName().Name!;

    /// <summary>All usable types by their name without namespace, as of <see cref="knownVersion"/>.</summary>
    static ILookup<string, Type> typesByName = null!;

    /// <summary>Grows whenever the program loads another assembly, whose types then have to be added.</summary>
    static int version = 1;

    static int knownVersion;

    static TypeNames() => AppDomain.CurrentDomain.AssemblyLoad += static (_, _) => Interlocked.Increment(ref version);

    static ILookup<string, Type> TypesByName
    {
        get
        {
            lock (typesLock)
            {
                var currentVersion = Volatile.Read(ref version);
                if (currentVersion == knownVersion) return typesByName;
                knownVersion = currentVersion;
                typesByName = AppDomain.CurrentDomain.GetAssemblies()
                    .Where(UsesEngine)
                    .SelectMany(assembly => assembly.GetTypes())
                    .Where(type => type is { IsClass: true, IsAbstract: false, IsGenericTypeDefinition: false })
                    .ToLookup(type => type.Name);
                return typesByName;
            }
        }
    }

    /// <summary>Returns all types that are derived from a type or implement it.</summary>
    public static IEnumerable<Type> Implementing(Type kind) => TypesByName.SelectMany(types => types).Where(kind.IsAssignableFrom);

    /// <summary>
    /// Returns the type with this name that is derived from <paramref name="kind"/>. If several have the same name, the file has to write
    /// more of the full name, as much as is needed to tell them apart.
    /// </summary>
    public static Type Find(string name, Type kind)
    {
        var shortName = name[(name.LastIndexOfAny(['.', '+']) + 1)..];
        Type? found = null;
        foreach (var type in TypesByName[shortName])
        {
            if (!kind.IsAssignableFrom(type) || !IsEndOf(type.FullName!, name)) continue;
            if (found != null)
                throw new InvalidDataException($"'{name}' can be {found.FullName} or {type.FullName}: write more of the name");
            found = type;
        }
        return found ?? throw new InvalidDataException($"there is no {kind.Name} named '{name}'");
    }

    /// <summary>True for the engine itself and for all assemblies that refer to it.</summary>
    static bool UsesEngine(Assembly assembly)
    {
        if (assembly == engine) return true;
        return !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(reference => reference.Name == engineName);
    }

    /// <summary>True if the full name ends with this name, and does so at the beginning of a word.</summary>
    static bool IsEndOf(string fullName, string name)
    {
        if (!fullName.EndsWith(name, StringComparison.Ordinal)) return false;
        return fullName.Length == name.Length || fullName[^(name.Length + 1)] is '.' or '+';
    }
}
