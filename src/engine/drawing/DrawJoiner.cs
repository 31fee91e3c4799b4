namespace Trelm.Engine;

/// <summary>
/// Combines successive draws into a single one when the result looks the same. Draws of the same mesh become instances, and quads with the
/// same material become one mesh.
/// </summary>
sealed class DrawJoiner
{
    /// <summary>
    /// The smallest number of draws that are combined into instances. For fewer, instancing costs more time than it saves.
    /// </summary>
    const int FewestInstances = 4;

    /// <summary>The matrices of the instances that were combined last.</summary>
    readonly PropertyTable instanceValues = new();

    /// <summary>The quads that were combined last.</summary>
    readonly Mesh joinedQuads = new() { Name = "joined quads", Dynamic = true };

    /// <summary>
    /// Returns the draw at a position of the sorted list, combined with as many of the following ones as possible. The position then moves
    /// past all of them.
    /// </summary>
    public Draw Take(DrawList draws, ref int position)
    {
        var first = position;
        var draw = draws.Sorted(first);
        var end = first + 1;
        while (end < draws.Count && CanJoin(draw, draws.Sorted(end))) end++;

        var drawCount = end - first;
        if (draw.HasOnlyQuads && drawCount > 1) JoinQuads(draws, first, end, ref draw);
        else if (drawCount >= FewestInstances) JoinInstances(draws, first, end, ref draw);
        else end = first + 1; // Return only the first draw, because there are too few to combine.
        position = end;
        return draw;
    }

    /// <summary>
    /// Returns true when two draws can be combined. A draw that has its own shader values cannot, because the combined draw has only one
    /// set of them.
    /// </summary>
    static bool CanJoin(in Draw draw, in Draw next)
    {
        if (!ReferenceEquals(next.Material, draw.Material)) return false;
        if (draw.Values is not null || next.Values is not null) return false;
        if (draw.HasOnlyQuads) return next.HasOnlyQuads;
        // Instances need the same mesh. Mirroring exchanges the front and the back of triangles, which can only be set for a whole draw.
        return ReferenceEquals(next.Mesh, draw.Mesh) && next.SubMesh == draw.SubMesh && next.Place.IsMirrored == draw.Place.IsMirrored;
    }

    /// <summary>
    /// Makes <paramref name="draw"/> draw its mesh at the places of all draws from <paramref name="first"/> to <paramref name="end"/>.
    /// </summary>
    void JoinInstances(DrawList draws, int first, int end, ref Draw draw)
    {
        var count = end - first;
        var rows = new PlaceRows(instanceValues, count);
        for (var i = 0; i < count; i++) rows.Set(i, draws.Sorted(first + i).Place);
        draw.Values = instanceValues;
        draw.Instances = count;
    }

    /// <summary>
    /// Makes <paramref name="draw"/> draw a mesh with the quads of all draws from <paramref name="first"/> to <paramref name="end"/>.
    /// </summary>
    void JoinQuads(DrawList draws, int first, int end, ref Draw draw)
    {
        var totalCount = 0;
        for (var i = first; i < end; i++) totalCount += VerticesOf(draws.Sorted(i)).Count;
        var positions = joinedQuads.Positions.Resize(totalCount);
        var colors = joinedQuads.Colors.Resize(totalCount);
        var uvs = joinedQuads.Uv0.Resize(totalCount);

        var target = 0;
        for (var i = first; i < end; i++)
        {
            ref readonly var source = ref draws.Sorted(i);
            var (start, count) = VerticesOf(source);
            source.Mesh.Positions.Span.Slice(start, count).CopyTo(positions[target..]);
            source.Mesh.Colors.Span.Slice(start, count).CopyTo(colors[target..]);
            source.Mesh.Uv0.Span.Slice(start, count).CopyTo(uvs[target..]);
            target += count;
        }
        // Do not calculate new bounds. They would not be used, because the draws are already sorted and known to be visible.
        joinedQuads.SetQuads(keepBounds: true);
        draw.Mesh = joinedQuads;
        draw.SubMesh = 0;
    }

    /// <summary>Returns the range of vertices that a draw of quads uses. Each quad has six indices and four vertices.</summary>
    static (int Start, int Count) VerticesOf(in Draw draw)
    {
        var part = draw.Mesh.Part(draw.SubMesh);
        return (part.First / 6 * 4, part.Count / 6 * 4);
    }
}
