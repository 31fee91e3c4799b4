using System.Reflection;

namespace Trelm.Engine;

/// <summary>Finds types of the engine and the game by their names. Content files write these names without the namespace.</summary>
static class TypeNames
{
    static readonly Lock typesLock = new();
    static readonly Assembly engine = typeof(TypeNames).Assembly;
    static readonly string engineName = engine.GetName().Name!;

    /// <summary>
    /// The value of <see cref="TypesByName"/>. Has to be made again if <see cref="version"/> differs from <see cref="knownVersion"/>.
    /// </summary>
    static ILookup<string, Type> typesByName = null!;

    /// <summary>A number that grows whenever the program loads another assembly, because its types are missing in the lookup.</summary>
    static int version = 1;

    /// <summary>The value of <see cref="version"/> when the lookup was made.</summary>
    static int knownVersion;

    static TypeNames() => AppDomain.CurrentDomain.AssemblyLoad += static (_, _) => Interlocked.Increment(ref version);

    /// <summary>
    /// All classes that content files can name, by their name without namespace. If the program has loaded another assembly since the last
    /// use, its classes are added first.
    /// </summary>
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

    /// <summary>Returns all types that are derived from a class or implement an interface.</summary>
    public static IEnumerable<Type> Implementing(Type kind) => TypesByName.SelectMany(types => types).Where(kind.IsAssignableFrom);

    /// <summary>
    /// Returns the type with this name that is derived from <paramref name="kind"/>. If several types have this name, the file has to write
    /// a longer part of the full name, such as "Widgets.Button".
    /// </summary>
    public static Type Find(string name, Type kind)
    {
        var shortName = name[(name.LastIndexOfAny(['.', '+']) + 1)..];
        Type? found = null;
        foreach (var type in TypesByName[shortName])
        {
            if (!kind.IsAssignableFrom(type) || !IsEndOf(type.FullName!, name)) continue;
            if (found != null)
                throw new InvalidDataException($"'{name}' can mean {found.FullName} or {type.FullName}: write more of the name");
            found = type;
        }
        return found ?? throw new InvalidDataException($"there is no {kind.Name} named '{name}'");
    }

    /// <summary>Returns true for the engine itself and for all assemblies that refer to it.</summary>
    static bool UsesEngine(Assembly assembly)
    {
        if (assembly == engine) return true;
        return !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(reference => reference.Name == engineName);
    }

    /// <summary>Returns true when the full name ends with this name, and the name begins after a dot or a plus.</summary>
    static bool IsEndOf(string fullName, string name)
    {
        if (!fullName.EndsWith(name, StringComparison.Ordinal)) return false;
        return fullName.Length == name.Length || fullName[^(name.Length + 1)] is '.' or '+';
    }
}
