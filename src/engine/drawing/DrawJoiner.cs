namespace Trelm.Engine;

/// <summary>
/// Combines successive draws into a single one when the result looks the same. Draws of the same mesh become instances, and quads with the
/// same material become one mesh.
/// </summary>
sealed class DrawJoiner
{
    /// <summary>Fewest draws to combine into instances. For fewer, instancing costs more time than it saves.</summary>
    const int FewestInstances = 4;

    readonly PropertyTable places = new();
    readonly Mesh squares = new() { Name = "joined squares", Dynamic = true };

    /// <summary>
    /// Returns the draw at a position of the sorted list, combined with as many of the following ones as possible. The position then moves
    /// past all of them.
    /// </summary>
    public Draw Take(DrawList draws, ref int place)
    {
        var draw = draws.Sorted(place);
        var first = place++;
        while (place < draws.Count && Fits(draw, draws.Sorted(place))) place++;
        if (draw.Squares && place > first + 1) JoinSquares(draws, first, place, ref draw);
        else if (place >= first + FewestInstances) JoinInstances(draws, first, place, ref draw);
        else place = first + 1;
        return draw;
    }

    static bool Fits(in Draw draw, in Draw next) =>
        ReferenceEquals(next.Material, draw.Material) && draw.Values is null && next.Values is null
        && (draw.Squares ? next.Squares : ReferenceEquals(next.Mesh, draw.Mesh) && next.SubMesh == draw.SubMesh && next.Place.IsMirrored == draw.Place.IsMirrored);

    void JoinInstances(DrawList draws, int first, int end, ref Draw draw)
    {
        var rows = new PlaceRows(places, end - first);
        for (var i = first; i < end; i++) rows.Set(i - first, draws.Sorted(i).Place);
        (draw.Values, draw.Instances) = (places, end - first);
    }

    void JoinSquares(DrawList draws, int first, int end, ref Draw draw)
    {
        var count = 0;
        for (var i = first; i < end; i++) count += CornersOf(draws.Sorted(i)).Count;
        var positions = squares.Positions.Resize(count);
        var colors = squares.Colors.Resize(count);
        var uvs = squares.Uv0.Resize(count);
        for (int i = first, at = 0; i < end; i++)
        {
            ref readonly var next = ref draws.Sorted(i);
            var (start, corners) = CornersOf(next);
            next.Mesh.Positions.Span.Slice(start, corners).CopyTo(positions[at..]);
            next.Mesh.Colors.Span.Slice(start, corners).CopyTo(colors[at..]);
            next.Mesh.Uv0.Span.Slice(start, corners).CopyTo(uvs[at..]);
            at += corners;
        }
        squares.SetQuads(keepBounds: true);
        (draw.Mesh, draw.SubMesh) = (squares, 0);
    }

    /// <summary>The range of vertices that a draw uses. Each quad has six indices and four vertices.</summary>
    static (int Start, int Count) CornersOf(in Draw draw)
    {
        var part = draw.Mesh.Part(draw.SubMesh);
        return (part.First / 6 * 4, part.Count / 6 * 4);
    }
}
