namespace Trelm.Engine;

/// <summary>Shader values by property id. Clearing and filling a table again allocates nothing.</summary>
sealed class PropertyTable
{
    /// <summary>Several vectors that are stored under one property: an array, a matrix, or one value per instance.</summary>
    public sealed class Vectors
    {
        Vector4[] items = [];
        int count;

        public ReadOnlySpan<Vector4> Span => items.AsSpan(0, count);

        public Span<Vector4> Resize(int length)
        {
            if (items.Length < length) items = new Vector4[length];
            count = length;
            return items.AsSpan(0, length);
        }
    }

    /// <summary>Arrays that are not needed any more, for the next property with several vectors.</summary>
    readonly Stack<Vectors> spareVectors = new();

    /// <summary>The property id of each entry. The first <see cref="Count"/> entries are used.</summary>
    int[] ids = [];
    Vector4[] values = [];

    /// <summary>
    /// For each entry, its texture or its <see cref="Vectors"/>. Null for an entry with a single vector, which is in <see cref="values"/>.
    /// </summary>
    object?[] objects = [];

    public int Count { get; private set; }

    /// <summary>Number that increases with every change.</summary>
    public int Version { get; private set; }

    public bool Contains(int id) => FindSlot(id) >= 0;

    public void Set(int id, Vector4 value)
    {
        if (id < 0) return;
        var slot = FindOrAddSlot(id);
        RecycleVectors(slot);
        values[slot] = value;
        objects[slot] = null;
    }

    public void Set(int id, Texture? texture)
    {
        if (id < 0) return;
        var slot = FindOrAddSlot(id);
        RecycleVectors(slot);
        objects[slot] = texture;
    }

    public void Set(int id, ReadOnlySpan<Vector4> vectors)
    {
        if (id >= 0) vectors.CopyTo(Resize(id, vectors.Length));
    }

    /// <summary>Reserves space for several vectors and returns it, to be filled by the caller.</summary>
    public Span<Vector4> Resize(int id, int count)
    {
        var slot = FindOrAddSlot(id);
        if (objects[slot] is not Vectors vectors)
        {
            vectors = spareVectors.Count > 0 ? spareVectors.Pop() : new();
            objects[slot] = vectors;
        }
        return vectors.Resize(count);
    }

    /// <summary>
    /// Finds the value of a property. For an array this is the first element, because shaders treat an array of length one like a single
    /// value.
    /// </summary>
    public bool TryGet(int id, out Vector4 value)
    {
        var slot = FindSlot(id);
        if (slot < 0)
        {
            value = default;
            return false;
        }
        value = objects[slot] is Vectors { Span: [var first, ..] } ? first : values[slot];
        return true;
    }

    /// <summary>Returns true when the property was set. The texture is null when it was set to null.</summary>
    public bool TryGet(int id, out Texture? texture)
    {
        var slot = FindSlot(id);
        texture = slot < 0 ? null : objects[slot] as Texture;
        return slot >= 0;
    }

    /// <summary>Returns true when several vectors were set for the property.</summary>
    public bool TryGet(int id, out ReadOnlySpan<Vector4> vectors)
    {
        var slot = FindSlot(id);
        var found = slot < 0 ? null : objects[slot] as Vectors;
        vectors = found is null ? default : found.Span;
        return found is not null;
    }

    /// <summary>Removes all values, but keeps the memory for new ones.</summary>
    public void Clear()
    {
        for (var slot = 0; slot < Count; slot++)
        {
            RecycleVectors(slot);
            objects[slot] = null;
        }
        Count = 0;
        Version++;
    }

    /// <summary>Replaces all values by those of another table. Textures are the same objects afterwards, vectors are copied.</summary>
    public void CopyFrom(PropertyTable other)
    {
        Clear();
        for (var i = 0; i < other.Count; i++)
        {
            var id = other.ids[i];
            if (other.objects[i] is Vectors vectors) Set(id, vectors.Span);
            else
            {
                // The object is the texture of the entry, or null for a single vector.
                Set(id, other.values[i]);
                objects[FindSlot(id)] = other.objects[i];
            }
        }
    }

    /// <summary>Returns the index of the entry for a property, or -1 when there is none.</summary>
    // PERF: a linear search is faster than hashing here, because tables have few entries.
    int FindSlot(int id) => ids.AsSpan(0, Count).IndexOf(id);

    /// <summary>
    /// Returns the index of the entry for a property, which the caller is about to change. Adds the entry if it is missing.
    /// </summary>
    int FindOrAddSlot(int id)
    {
        Version++;
        var slot = FindSlot(id);
        if (slot >= 0) return slot;
        if (Count == ids.Length)
        {
            // The arrays start out empty and get their first space here, because most renderers have no values of their own.
            var capacity = Math.Max(4, Count * 2);
            Array.Resize(ref ids, capacity);
            Array.Resize(ref values, capacity);
            Array.Resize(ref objects, capacity);
        }
        ids[Count] = id;
        return Count++;
    }

    /// <summary>If an entry has several vectors, makes their array available to other properties.</summary>
    void RecycleVectors(int slot)
    {
        if (objects[slot] is Vectors vectors) spareVectors.Push(vectors);
    }
}
