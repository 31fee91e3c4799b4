namespace Trelm.Engine;

/// <summary>
/// A list of things to draw. Matrices and property blocks are copied when they are added; materials and meshes are read when they are
/// drawn.
/// </summary>
public sealed class DrawList
{
    readonly record struct Place(ulong Key, int Index) : IComparable<Place>
    {
        public int CompareTo(Place other) => Key != other.Key ? Key.CompareTo(other.Key) : Index.CompareTo(other.Index);
    }

    readonly List<PropertyTable> tables = [];
    Draw[] draws = new Draw[16];
    Place[] order = [];
    int tablesUsed;

    public int Count { get; private set; }

    /// <param name="order">Drawing order within one render queue: lower values come first.</param>
    public void Add(Mesh mesh, in Matrix place, Material material, PropertyBlock? block = null, int subMesh = 0, int order = 0) =>
        Add(mesh, place, material, Copy(block?.Table), subMesh, order);

    internal void Add(Mesh mesh, in Matrix place, Material material, PropertyTable? values, int subMesh, int order)
    {
        ref var draw = ref Next();
        (draw.Mesh, draw.Place, draw.Material, draw.Values, draw.SubMesh, draw.Order, draw.Pass) = (mesh, place, material, values, subMesh, order, -1);
    }

    /// <summary>Draws the mesh once for each matrix. Arrays in the block give each instance its own values.</summary>
    public void AddInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, PropertyBlock? block = null, int subMesh = 0)
    {
        if (places.IsEmpty) return;
        var values = Rent();
        if (block is not null) values.CopyFrom(block.Table);
        var rows = new PlaceRows(values, places.Length);
        for (var i = 0; i < places.Length; i++) rows.Set(i, places[i]);
        ref var draw = ref Next();
        (draw.Mesh, draw.Place, draw.Material, draw.Values, draw.SubMesh, draw.Pass, draw.Instances) = (mesh, places[0], material, values, subMesh, -1, places.Length);
    }

    internal ref Draw Last => ref draws[Count - 1];
    internal ref readonly Draw this[int index] => ref draws[index];

    internal void Add(in Draw draw) => Next() = draw;

    internal void Clear()
    {
        // Clear the references, so that the garbage collector can free meshes and materials that are no longer drawn.
        Array.Clear(draws, 0, Count);
        Count = tablesUsed = 0;
    }

    /// <summary>Returns a copy of the values that stays valid until the list is cleared, or null when there are no values.</summary>
    internal PropertyTable? Copy(PropertyTable? values)
    {
        if (values is null || values.Count == 0) return null;
        var copy = Rent();
        copy.CopyFrom(values);
        return copy;
    }

    /// <summary>
    /// Sorts by render queue, then by drawing order. Transparent draws are then sorted from far to near, as blending requires.
    /// </summary>
    internal void Sort(Vector3 eye, Vector3 forward)
    {
        if (order.Length < Count) order = new Place[draws.Length];
        for (var i = 0; i < Count; i++) order[i] = new(KeyOf(draws[i], eye, forward), i);
        order.AsSpan(0, Count).Sort();
    }

    /// <summary>The draw at a position of the sorted order.</summary>
    internal ref readonly Draw Sorted(int place) => ref draws[order[place].Index];

    internal bool IsOpaque(int place) => order[place].Key >> 48 <= RenderQueue.LastOpaque;

    static ulong KeyOf(in Draw draw, Vector3 eye, Vector3 forward)
    {
        if (draw.Material == null || draw.Mesh == null) return 0;
        var queue = draw.Material.RenderQueue;
        var key = (ulong)Math.Clamp(queue, 0, ushort.MaxValue) << 48 | (ulong)(Math.Clamp(draw.Order, short.MinValue, short.MaxValue) - short.MinValue) << 32;
        if (queue <= RenderQueue.LastOpaque) return key | draw.Group;
        var distance = Vector3.Dot(draw.Place.Point(draw.Mesh.Bounds.Center) - eye, forward);
        // Turn the distance into an unsigned integer that sorts in the same way: the bits of positive floats already do, those of negative
        // ones have to be inverted.
        var bits = BitConverter.SingleToInt32Bits(distance);
        var rising = (uint)(bits ^ (bits >> 31 & int.MaxValue)) ^ 0x80000000u;
        return key | ~rising;
    }

    PropertyTable Rent()
    {
        if (tablesUsed == tables.Count) tables.Add(new());
        var table = tables[tablesUsed++];
        table.Clear();
        return table;
    }

    ref Draw Next()
    {
        if (Count == draws.Length) Array.Resize(ref draws, Count * 2);
        return ref draws[Count++];
    }
}
