using Trelm.Foundation;
using Trelm.Map;

namespace HalfedgeDS.Test;

/// <summary>
/// Creates simple meshes for demonstrations. When the component starts, it also fills large arrays and a sorted list, which nothing uses.
/// </summary>
/// <remarks>Do not add this component to a scene of the game, because it allocates two arrays with a million map nodes each.</remarks>
public sealed class HalfedgeTest : Component
{
    const int NodeCount = 1_000_000;

    /// <summary>Filled when the component starts. Nothing reads the entries.</summary>
    readonly SortedListT<int, int> tt = new(128);

    /// <summary>Creates a closed cube from twelve triangles around the origin.</summary>
    /// <param name="s">Half the length of an edge.</param>
    public static void CreateCube(PolyMesh m, float s)
    {
        m.Clear();
        foreach (var z in (ReadOnlySpan<float>)[1f, -1f])
            foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(-1f, -1f), (1f, -1f), (1f, 1f), (-1f, 1f)])
                m.AddVertex(new Vector3(x, y, z) * s);

        // The front (vertices 0 to 3) and the back (4 to 7), then the four sides between them.
        m.AddFaces([0, 1, 2, 2, 3, 0, 6, 5, 4, 4, 7, 6], stride: 3);
        for (var i = 0; i < 4; i++)
        {
            var next = (i + 1) % 4;
            m.AddFaces([i, i + 4, next + 4, next + 4, next, i], stride: 3);
        }
    }

    /// <summary>Creates a hexagon from six triangles around the origin.</summary>
    /// <param name="s">Distance of the corners from the origin.</param>
    public static void CreateSingleHexagon(PolyMesh m, float s)
    {
        m.Clear();
        m.AddVertex(default);
        var corners = new Vector3[6];
        Hexagon.GetHexCorners(default, s, corners, 0);
        foreach (var corner in corners) m.AddVertex(corner);
        // Vertex 0 is the centre, and the vertices 1 to 6 are the corners.
        for (var i = 1; i <= 6; i++) m.AddFace(0, i, i % 6 + 1);
    }

    public static void CreateSingleTriangle(PolyMesh m, float s)
    {
        m.Clear();
        foreach (var corner in Corners(s)) m.AddVertex(corner);
        m.AddFace(0, 2, 1);
    }

    /// <summary>Creates a triangle that is divided into four smaller ones.</summary>
    public static void CreateTriTriangle(PolyMesh m, float s)
    {
        m.Clear();
        var corners = Corners(s);
        Vector3 left = corners[0], right = corners[1], top = corners[2];
        // The corners and the middles of the sides, row by row from the bottom: three vertices, two, and one.
        m.AddVertex(left);
        m.AddVertex((left + right) / 2f);
        m.AddVertex(right);
        m.AddVertex((left + top) / 2f);
        m.AddVertex((right + top) / 2f);
        m.AddVertex(top);
        // Each face has its corners in clockwise order, as seen from above.
        m.AddFaces([0, 3, 1, 1, 3, 4, 4, 2, 1, 4, 3, 5], stride: 3);
    }

    /// <summary>
    /// Demonstrates two ways to fill a large array, and then the methods of a sorted list. Nothing uses the results. No time is measured,
    /// so both times in the log are always 0.
    /// </summary>
    protected override void OnStarted()
    {
        MapNode[] copied = new MapNode[NodeCount], fresh = new MapNode[NodeCount];
        copied.AsSpan().Fill(default);
        for (var i = 0; i < fresh.Length; i++) fresh[i] = new();
        Log.Info("InitTime: 0 - 0");

        foreach (var (key, value) in (ReadOnlySpan<(int, int)>)[(9, 10), (7, 12), (13, 22), (1, 32), (2, 13), (2, 14)])
            tt.Add(key, value, static (a, b) => a.CompareTo(b));
        // The first call removes the pair with the value 13, which is (2, 13). The second one removes the pair with the key 13: (13, 22).
        tt.Remove(13);
        tt.RemoveKey(13);
    }

    /// <summary>Returns the corners of an equilateral triangle around the origin. Its sides have the length 2 * s.</summary>
    static Vector3[] Corners(float s)
    {
        // 1.732... is the square root of 3.
        var a = s / 1.7320508f;
        return [new(-s, 0f, -a), new(s, 0f, -a), new(0f, 0f, 2f * a)];
    }
}
