namespace HalfedgeDS;

/// <summary>
/// The handle of a property, which is a value that each element of a kind has, such as the position of each vertex. The mesh stores the
/// values, and callers use the handle to read and set them.
/// </summary>
public class PropertyH(string name = "<Unknown>", bool persistent = false)
{
    /// <summary>Index of the property in the mesh, or -1 before it is added.</summary>
    public int idx { get; private set; } = -1;

    public string propertyName => name;

    /// <summary>A mark that callers can set. It has no effect on the mesh.</summary>
    public bool persistent { get; } = persistent;

    public void Set(int i) => idx = i;
    public void Reset() => idx = -1;
}

/// <inheritdoc/>
public class PropertyH<T>(string name = "<Unknown>", bool persistent = false) : PropertyH(name, persistent);
