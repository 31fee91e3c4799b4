namespace Trelm.Map;

/// <summary>The components of a node or a map, usually one of each type.</summary>
public sealed class Container(int capacity = 1)
{
    readonly List<IContainee> vals = new(capacity);

    public int Count => vals.Count;

    /// <summary>Number of components that have contents. Only these are saved.</summary>
    public int validCount
    {
        get
        {
            var count = 0;
            foreach (var val in vals)
                if (val.isValid) count++;
            return count;
        }
    }

    /// <summary>Returns a component by its index, or null if the index is too high.</summary>
    public IContainee? GetAt(int i) => i < vals.Count ? vals[i] : null;

    public void Clear() => vals.Clear();

    /// <summary>
    /// Returns the first component of a type, including derived types. If there is none, returns null, or adds and returns a new one if
    /// <paramref name="create"/> is set.
    /// </summary>
    public T? Get<T>(bool create) where T : class, IContainee, new()
    {
        foreach (var val in vals)
            if (val is T found) return found;
        if (!create) return null;
        var created = new T();
        vals.Add(created);
        return created;
    }

    /// <summary>Adds a component. It replaces the first one of the same type, including derived types.</summary>
    public void Add<T>(T? comp) where T : class, IContainee
    {
        if (comp is null) return;
        var index = vals.FindIndex(static val => val is T);
        if (index < 0) vals.Add(comp);
        else vals[index] = comp;
    }

    /// <summary>Adds a component without replacing one of the same type.</summary>
    public void Append(IContainee comp) => vals.Add(comp);

    /// <summary>Removes all components of exactly this type, but keeps those of derived types.</summary>
    public void Remove<T>() where T : class, IContainee => vals.RemoveAll(static val => val.GetType() == typeof(T));

    /// <summary>Removes all components but the first one of each exact type.</summary>
    public void RemoveDuplicated()
    {
        var knownTypes = new HashSet<Type>();
        vals.RemoveAll(val => !knownTypes.Add(val.GetType()));
    }

    public void RemoveInvalid() => vals.RemoveAll(static val => !val.isValid);

    /// <summary>Replaces the components by deep copies of those in another container.</summary>
    public void Copy(Container cc)
    {
        vals.Clear();
        foreach (var val in cc.vals)
        {
            var copy = (IContainee)Activator.CreateInstance(val.GetType())!;
            copy.Copy(val);
            vals.Add(copy);
        }
    }

    /// <summary>Writes the valid components. The caller has to write <see cref="validCount"/> before.</summary>
    public void Save(BinaryWriter bw, int version)
    {
        foreach (var val in vals)
            if (val.isValid) val.Save(bw, version);
    }

    public void Load(BinaryReader br, int version, int count, Func<BinaryReader, int, IContainee?> fun) =>
        Load(br, version, count, fun, static (br, version, fun) => fun(br, version));

    /// <summary>Reads a number of components, which replace the current ones.</summary>
    /// <param name="p">Value that is passed on to <paramref name="fun"/>.</param>
    /// <param name="fun">Reads one component. If it returns null, nothing is added.</param>
    public void Load<T>(BinaryReader br, int version, int count, T p, Func<BinaryReader, int, T, IContainee?> fun)
    {
        vals.Clear();
        for (var i = 0; i < count; i++)
            if (fun(br, version, p) is { } val) vals.Add(val);
    }

    public void Refresh(object holder)
    {
        foreach (var val in vals) val.Refresh(holder);
    }
}
