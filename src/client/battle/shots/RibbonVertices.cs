using System.Runtime.InteropServices;

namespace Trelm.Battle;

/// <summary>The ribbons of all projectiles as one mesh, filled anew in every frame.</summary>
public sealed class RibbonVertices
{
    readonly List<Vector3> positions = new(4096), normals = new(4096);
    readonly List<Vector2> uvs = new(4096);
    readonly List<Color> colors = new(4096);
    readonly List<int> indices = new(3 * 4096);

    public void Clear()
    {
        positions.Clear();
        normals.Clear();
        uvs.Clear();
        colors.Clear();
        indices.Clear();
    }

    /// <summary>Both edges of a ribbon at a point. They lie in the same place: the shader moves them apart.</summary>
    /// <param name="side">The ribbon's direction, as long as half its width; the normal of one edge, and turned round that of the other.</param>
    /// <param name="isJoined">To the point before.</param>
    public void Add(Vector3 point, Vector3 side, float u, float low, float high, Color color, bool isJoined)
    {
        var first = positions.Count;
        positions.Add(point);
        positions.Add(point);
        normals.Add(side);
        normals.Add(-side);
        uvs.Add(new(u, low));
        uvs.Add(new(u, high));
        colors.Add(color);
        colors.Add(color);
        if (!isJoined) return;
        // one by one: a list of them would be made anew each time
        indices.Add(first - 2);
        indices.Add(first);
        indices.Add(first + 1);
        indices.Add(first - 2);
        indices.Add(first + 1);
        indices.Add(first - 1);
    }

    public void Fill(Mesh mesh)
    {
        mesh.Clear();
        if (positions.Count == 0) return;
        mesh.Positions.Set(CollectionsMarshal.AsSpan(positions));
        mesh.Normals.Set(CollectionsMarshal.AsSpan(normals));
        mesh.Uv0.Set(uvs);
        mesh.Colors.Set(CollectionsMarshal.AsSpan(colors));
        mesh.SetTriangles(indices);
    }
}
