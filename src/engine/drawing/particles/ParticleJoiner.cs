namespace Trelm.Engine;

/// <summary>Particles of one material that are drawn one after the other go to the graphics card as one mesh.</summary>
sealed class ParticleJoiner
{
    readonly Mesh joined = new() { Name = "joined particles", Dynamic = true };

    /// <summary>Gives the draw at a place, together with those behind it that fit, and moves the place behind them.</summary>
    public Draw Take(DrawList draws, ref int place)
    {
        var draw = draws.Sorted(place);
        int first = place++, corners = draw.Mesh.VertexCount;
        if (!draw.Joins) return draw;
        for (; place < draws.Count && draws.Sorted(place) is { Joins: true } next && ReferenceEquals(next.Material, draw.Material); place++) corners += next.Mesh.VertexCount;
        if (place == first + 1) return draw;

        Span<Vector3> positions = joined.Positions.Resize(corners);
        Span<Color> colors = joined.Colors.Resize(corners);
        Span<Vector2> uvs = joined.Uv0.Resize(corners);
        for (int i = first, at = 0; i < place; i++)
        {
            var mesh = draws.Sorted(i).Mesh;
            mesh.Positions.Span.CopyTo(positions[at..]);
            mesh.Colors.Span.CopyTo(colors[at..]);
            mesh.Uv0.Span.CopyTo(uvs[at..]);
            at += mesh.VertexCount;
        }
        joined.SetQuads(keepBounds: true);
        draw.Mesh = joined;
        return draw;
    }
}
