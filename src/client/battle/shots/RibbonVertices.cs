using System.Runtime.InteropServices;

namespace Trelm.Battle;

/// <summary>
/// Collects the vertices of all projectile trails, to draw them as a single mesh. They are collected again in every frame.
/// </summary>
public sealed class RibbonVertices
{
    readonly List<Vector3> positions = new(4096), normals = new(4096);
    readonly List<Vector2> uvs = new(4096);
    readonly List<Color> colors = new(4096);
    readonly List<int> indices = new(3 * 4096);

    /// <summary>Removes all vertices, so that those of the next frame can be collected.</summary>
    public void Clear()
    {
        positions.Clear();
        normals.Clear();
        uvs.Clear();
        colors.Clear();
        indices.Clear();
    }

    /// <summary>
    /// Adds a point of a ribbon as two vertices at the same position. The shader moves them apart to the edges of the ribbon, at right
    /// angles to its direction.
    /// </summary>
    /// <param name="direction">
    /// Direction along the ribbon, with a length of half its width. The normals of the two vertices are this vector and its opposite.
    /// </param>
    /// <param name="u">Texture coordinate along the ribbon.</param>
    /// <param name="low">Texture coordinate of the ribbon's lower edge.</param>
    /// <param name="high">Texture coordinate of the ribbon's upper edge.</param>
    /// <param name="isJoined">True to connect this point with the previous one, false for the first point of a ribbon.</param>
    public void Add(Vector3 point, Vector3 direction, float u, float low, float high, Color color, bool isJoined)
    {
        var first = positions.Count;
        positions.Add(point);
        positions.Add(point);
        normals.Add(direction);
        normals.Add(-direction);
        uvs.Add(new(u, low));
        uvs.Add(new(u, high));
        colors.Add(color);
        colors.Add(color);
        if (!isJoined) return;
        // The vertices before this point are first - 2 and first - 1. Two triangles connect them with the new ones.
        // PERF: Add the indices one by one. Adding them as a group would allocate an array each time.
        indices.Add(first - 2);
        indices.Add(first);
        indices.Add(first + 1);
        indices.Add(first - 2);
        indices.Add(first + 1);
        indices.Add(first - 1);
    }

    /// <summary>Replaces the contents of a mesh with the collected vertices.</summary>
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
