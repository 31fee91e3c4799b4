namespace Trelm.Engine;

/// <summary>
/// A list of things to draw. Matrices and property blocks are copied when they are added; materials and meshes are read when they are
/// drawn.
/// </summary>
public sealed class DrawList
{
    /// <summary>The sort key of a draw, and the index of the draw in <see cref="draws"/>.</summary>
    readonly record struct SortEntry(ulong Key, int Index) : IComparable<SortEntry>
    {
        public int CompareTo(SortEntry other) => Key != other.Key ? Key.CompareTo(other.Key) : Index.CompareTo(other.Index);
    }

    /// <summary>The render queue is in the upper bits of a sort key, the drawing order below it.</summary>
    const int QueueShift = 48, OrderShift = 32;

    /// <summary>Tables for copies of shader values. The first <see cref="usedTableCount"/> are in use until the list is cleared.</summary>
    readonly List<PropertyTable> tables = [];
    Draw[] draws = new Draw[16];

    /// <summary>The draws in drawing order, after <see cref="Sort"/>.</summary>
    SortEntry[] sorted = [];
    int usedTableCount;

    public int Count { get; private set; }

    /// <summary>Adds a mesh to draw.</summary>
    /// <param name="place">Converts from the space of the mesh to world space.</param>
    /// <param name="order">Drawing order within one render queue: lower values come first.</param>
    public void Add(Mesh mesh, in Matrix place, Material material, PropertyBlock? block = null, int subMesh = 0, int order = 0) =>
        Add(mesh, place, material, Copy(block?.Table), subMesh, order);

    /// <summary>Adds a mesh to draw. The shader values are not copied, so they have to stay unchanged until the list is drawn.</summary>
    internal void Add(Mesh mesh, in Matrix place, Material material, PropertyTable? values, int subMesh, int order)
    {
        ref var draw = ref AddEmpty();
        draw.Mesh = mesh;
        draw.Place = place;
        draw.Material = material;
        draw.Values = values;
        draw.SubMesh = subMesh;
        draw.Order = order;
        draw.Pass = Draw.AllPasses;
    }

    /// <summary>Draws the mesh once for each matrix. Arrays in the block give each instance its own values.</summary>
    public void AddInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, PropertyBlock? block = null, int subMesh = 0)
    {
        if (places.IsEmpty) return;
        var values = RentTable();
        if (block is not null) values.CopyFrom(block.Table);
        var rows = new PlaceRows(values, places.Length);
        for (var i = 0; i < places.Length; i++) rows.Set(i, places[i]);

        ref var draw = ref AddEmpty();
        draw.Mesh = mesh;
        // The first instance stands for all others when the draws are sorted, and when the front side of mirrored triangles is chosen.
        draw.Place = places[0];
        draw.Material = material;
        draw.Values = values;
        draw.SubMesh = subMesh;
        draw.Pass = Draw.AllPasses;
        draw.Instances = places.Length;
    }

    /// <summary>The draw that was added last.</summary>
    internal ref Draw Last => ref draws[Count - 1];
    internal ref readonly Draw this[int index] => ref draws[index];

    internal void Add(in Draw draw) => AddEmpty() = draw;

    internal void Clear()
    {
        // Clear the references, so that the garbage collector can free meshes and materials that are no longer drawn.
        Array.Clear(draws, 0, Count);
        Count = usedTableCount = 0;
    }

    /// <summary>Returns a copy of the values that stays valid until the list is cleared, or null when there are no values.</summary>
    internal PropertyTable? Copy(PropertyTable? values)
    {
        if (values is null || values.Count == 0) return null;
        var copy = RentTable();
        copy.CopyFrom(values);
        return copy;
    }

    /// <summary>
    /// Sorts by render queue, then by drawing order. Transparent draws are then sorted from far to near, as blending requires.
    /// </summary>
    /// <param name="eye">Position of the camera.</param>
    /// <param name="forward">Direction in which the camera looks.</param>
    internal void Sort(Vector3 eye, Vector3 forward)
    {
        if (sorted.Length < Count) sorted = new SortEntry[draws.Length];
        for (var i = 0; i < Count; i++) sorted[i] = new(KeyOf(draws[i], eye, forward), i);
        sorted.AsSpan(0, Count).Sort();
    }

    /// <summary>Returns the draw at a position of the sorted order.</summary>
    internal ref readonly Draw Sorted(int position) => ref draws[sorted[position].Index];

    /// <summary>Returns true when the draw at a position of the sorted order is opaque.</summary>
    internal bool IsOpaque(int position) => sorted[position].Key >> QueueShift <= RenderQueue.LastOpaque;

    /// <summary>
    /// Returns the number by which a draw is sorted. Its upper bits are the render queue, followed by the drawing order. The lower bits of
    /// an opaque draw are its group, which puts draws with the same material and mesh side by side, so that they can be combined. The lower
    /// bits of a transparent draw are its distance from the camera.
    /// </summary>
    static ulong KeyOf(in Draw draw, Vector3 eye, Vector3 forward)
    {
        // Draws without a material or mesh are skipped later, so their position does not matter.
        if (draw.Material == null || draw.Mesh == null) return 0;
        var queue = draw.Material.RenderQueue;
        var queueBits = (ulong)Math.Clamp(queue, 0, ushort.MaxValue) << QueueShift;
        var orderBits = (ulong)(Math.Clamp(draw.Order, short.MinValue, short.MaxValue) - short.MinValue) << OrderShift;
        if (queue <= RenderQueue.LastOpaque) return queueBits | orderBits | draw.Group;

        var distance = Vector3.Dot(draw.Place.Point(draw.Mesh.Bounds.Center) - eye, forward);
        // Turn the distance into an unsigned integer that sorts in the same way. The bits of a positive float already grow with its value,
        // and the bits of a negative float have to be inverted for this. Flipping the sign bit then puts negative numbers before positive
        // ones.
        var bits = BitConverter.SingleToInt32Bits(distance);
        var nearToFar = (uint)(bits ^ (bits >> 31 & int.MaxValue)) ^ 0x80000000u;
        var farToNear = ~nearToFar;
        return queueBits | orderBits | farToNear;
    }

    /// <summary>Returns an empty table that can be used until the list is cleared.</summary>
    PropertyTable RentTable()
    {
        if (usedTableCount == tables.Count) tables.Add(new());
        var table = tables[usedTableCount++];
        table.Clear();
        return table;
    }

    ref Draw AddEmpty()
    {
        if (Count == draws.Length) Array.Resize(ref draws, Count * 2);
        return ref draws[Count++];
    }
}
