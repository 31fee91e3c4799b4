namespace HalfedgeDS;

/// <summary>Names a row of values, one for each element of a kind. The mesh keeps the values, the caller this key to them.</summary>
public class PropertyH(string name = "<Unknown>", bool persistent = false)
{
    /// <summary>Its place in the mesh; -1 until it is added.</summary>
    public int idx { get; private set; } = -1;

    public string propertyName => name;
    public bool persistent { get; } = persistent;

    public void Set(int i) => idx = i;
    public void Reset() => idx = -1;
}

/// <inheritdoc/>
public class PropertyH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH(name, persistent);
