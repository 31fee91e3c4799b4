namespace Trelm.Map;

/// <summary>A few components of a node or of a map, as a rule one of each kind.</summary>
public sealed class Container(int capacity = 1)
{
    readonly List<IContainee> vals = new(capacity);

    public int Count => vals.Count;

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

    /// <summary>Null past the end.</summary>
    public IContainee? GetAt(int i) => i < vals.Count ? vals[i] : null;

    public void Clear() => vals.Clear();

    /// <summary>The first of this kind or of one derived from it; where there is none, null or a new one.</summary>
    public T? Get<T>(bool create) where T : class, IContainee, new()
    {
        foreach (var val in vals)
            if (val is T found) return found;
        if (!create) return null;
        var made = new T();
        vals.Add(made);
        return made;
    }

    /// <summary>Takes the place of the first of this kind.</summary>
    public void Add<T>(T? comp) where T : class, IContainee
    {
        if (comp is null) return;
        var place = vals.FindIndex(static val => val is T);
        if (place < 0) vals.Add(comp);
        else vals[place] = comp;
    }

    /// <summary>Adds one more, whatever is there.</summary>
    public void Append(IContainee comp) => vals.Add(comp);

    /// <summary>Removes all of exactly this kind: derived ones stay.</summary>
    public void Remove<T>() where T : class, IContainee => vals.RemoveAll(static val => val.GetType() == typeof(T));

    /// <summary>Leaves the first of each exact kind.</summary>
    public void RemoveDuplicated()
    {
        var kinds = new HashSet<Type>();
        vals.RemoveAll(val => !kinds.Add(val.GetType()));
    }

    public void RemoveInvalid() => vals.RemoveAll(static val => !val.isValid);

    /// <summary>Becomes a deep copy.</summary>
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

    /// <summary>Writes what is valid; how many that is, the owner writes before.</summary>
    public void Save(BinaryWriter bw, int version)
    {
        foreach (var val in vals)
            if (val.isValid) val.Save(bw, version);
    }

    public void Load(BinaryReader br, int version, int count, Func<BinaryReader, int, IContainee?> fun) =>
        Load(br, version, count, fun, static (br, version, fun) => fun(br, version));

    /// <param name="fun">Reads one entry; null adds nothing.</param>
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
