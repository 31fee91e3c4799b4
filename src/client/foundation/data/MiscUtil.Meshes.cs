namespace Trelm.Foundation;

// Lines are drawn as ribbons. Each point of a line has two vertices at the same position. Their normals hold the direction of the line,
// from which the shader calculates how to move the two vertices apart.
public static partial class MiscUtil
{
    /// <summary>The plane in which a flat mesh lies.</summary>
    public enum PlaneType { XY = 0, XZ = 1, YZ = 2 }

    /// <summary>The values that each vertex of a plane has.</summary>
    [Flags]
    public enum VertexLayout { Position = 1, Normal = 2, Texcoord = 4, All = 7 }

    /// <summary>Where a line is drawn: along the middle of its points, or on their left or right side. Not used by the client.</summary>
    public enum LineEdgeType { Center = 0, Left = 1, Right = 2 }

    /// <summary>Highest number of vertices in one mesh of a border.</summary>
    const int MaxBorderVertices = 65000;

    /// <summary>
    /// Lists that all mesh builders share, for the main thread only. Clear them before use. After building a mesh, they still hold its
    /// data.
    /// </summary>
    public static readonly List<Vector3> vertexCache = new(128);

    /// <inheritdoc cref="vertexCache"/>
    public static readonly List<Vector3> normalCache = new(128);

    /// <inheritdoc cref="vertexCache"/>
    public static readonly List<Vector2> uvCache = new(128);

    /// <inheritdoc cref="vertexCache"/>
    public static readonly List<Color> colorCache = new(128);

    /// <inheritdoc cref="vertexCache"/>
    public static readonly List<int> indexCache = new(128);

    /// <summary>Corners of a hexagon with the radius 1, clockwise from the upper right.</summary>
    static readonly Vector3[] hexCorners =
    [
        new(0.8660254f, 0f, 0.5f), new(0.8660254f, 0f, -0.5f), new(0f, 0f, -1f),
        new(-0.8660254f, 0f, -0.5f), new(-0.8660254f, 0f, 0.5f), new(0f, 0f, 1f),
    ];

    /// <summary>
    /// Creates a hexagon that lies on the ground. It consists of six triangles, which connect the centre (vertex 0) with two neighbouring
    /// corners each.
    /// </summary>
    /// <param name="outerRadius">Distance from the centre to the corners.</param>
    public static Mesh CreateHexMesh(float outerRadius)
    {
        const float SixtyDegrees = MathF.PI / 3f;
        ClearCaches();
        vertexCache.Add(default);
        uvCache.Add(new(0.5f));
        for (var i = 1; i <= 6; i++)
        {
            vertexCache.Add(hexCorners[i - 1] * outerRadius);
            // The texture coordinates of the corners are on a circle around the centre of the texture. The angles are negative, because the
            // corners follow each other clockwise.
            var (sin, cos) = MathF.SinCos(-i * SixtyDegrees);
            uvCache.Add(new Vector2(0.5f) + new Vector2(cos, sin) / 2f);
            indexCache.AddRange(0, i, i % 6 + 1);
        }
        return Build(mesh: null);
    }

    /// <summary>
    /// Creates a flat rectangle, divided into <paramref name="sub"/> cells along each side. The pivot is the distance of the mesh's origin
    /// from the centre of the rectangle, in the same unit as the width and height.
    /// </summary>
    public static Mesh CreatePlane(float width, float height, float pivotW, float pivotH, int sub, PlaneType plane, VertexLayout layout)
    {
        ClearCaches();
        var hasUvs = layout.HasFlag(VertexLayout.Texcoord);
        for (var row = 0; row <= sub; row++)
        {
            for (var column = 0; column <= sub; column++)
            {
                var x = -width / 2f - pivotW + width / sub * column;
                var y = -height / 2f - pivotH + height / sub * row;
                vertexCache.Add(OnPlane(plane, x, y, 0f));
                if (hasUvs) uvCache.Add(new((float)column / sub, (float)row / sub));

                // Each cell is created at its first corner. The vertices of the last row and the last column are no first corners.
                var isFirstCornerOfCell = row != sub && column != sub;
                if (!isFirstCornerOfCell) continue;
                var corner = row * (sub + 1) + column;
                var cornerAbove = corner + sub + 1;
                indexCache.AddRange(corner, cornerAbove, corner + 1, corner + 1, cornerAbove, cornerAbove + 1);
            }
        }
        return Build(mesh: null, calculateNormals: layout.HasFlag(VertexLayout.Normal));
    }

    /// <summary>
    /// Builds a ribbon along a line and returns the length of the line. The z coordinate of each normal holds this length too, so that the
    /// shader can recognise the ends of the line.
    /// </summary>
    /// <param name="scale">Factor by which the points are multiplied.</param>
    /// <param name="offset">Distance of the ribbon from the plane.</param>
    /// <param name="closed">
    /// True if the line ends where it starts, with its first point repeated as its last. This only changes the direction at both ends.
    /// </param>
    public static float GenerateStripeMesh2D(ref Mesh? mesh, List<Vector2> points, float scale, float offset, PlaneType plane, bool closed)
    {
        ClearCaches();
        var length = 0f;
        for (var i = 0; i < points.Count; i++)
        {
            if (i > 0) length += Vector2.Distance(points[i], points[i - 1]) * scale;
            var position = OnPlane(plane, points[i].X * scale, points[i].Y * scale, offset);
            AddPair(position, DirectionAt(points, i, closed).Normalised(), length);
            // Connect the two vertices of this point with those of the next point, which the next round adds.
            if (i < points.Count - 1) AddQuad(2 * i);
        }
        for (var i = 0; i < normalCache.Count; i++) normalCache[i] = normalCache[i] with { Z = length };
        mesh = Build(mesh);
        return length;
    }

    /// <summary>
    /// Builds a ribbon along a border on the ground and returns the length of the border. The points of a closed border end with a copy of
    /// the first point, so the last segment closes it.
    /// </summary>
    /// <inheritdoc cref="GenerateStripeMesh2D"/>
    public static float GenerateAreaBorder2D(ref Mesh? mesh, List<Vector2> points, float offset, bool closed)
    {
        ClearCaches();
        var length = 0f;
        for (var i = 0; i < points.Count; i++)
        {
            AddBorderPoint(points, i, offset, closed, ref length);
            // Connect the two vertices of this point with those of the next point, which the next round adds.
            if (i < points.Count - 1) AddQuad(2 * i);
        }
        mesh = Build(mesh);
        return length;
    }

    /// <summary>
    /// Builds a ribbon along a border on the ground, and returns the length of the border. The ribbon is split into meshes of at most
    /// 65,000 vertices, which are added to the list.
    /// </summary>
    /// <param name="offset">Height of the ribbon above the ground.</param>
    /// <param name="closed">True if the border ends where it starts. Its last point must then be a copy of the first one.</param>
    /// <remarks>
    /// A mesh has room for 32,500 points. Only a longer border has gaps, because the segment between the last point of a mesh and the first
    /// point of the next mesh is not drawn.
    /// </remarks>
    public static float GenerateAreaBorder2D(List<Mesh> meshes, List<Vector2> points, float offset, bool closed)
    {
        ClearCaches();
        var length = 0f;
        for (var i = 0; i < points.Count; i++)
        {
            AddBorderPoint(points, i, offset, closed, ref length);
            var isMeshFull = vertexCache.Count >= MaxBorderVertices;
            if (isMeshFull)
            {
                meshes.Add(Build(mesh: null));
                ClearCaches();
            }
            else if (i < points.Count - 1)
            {
                // Connect the two vertices of this point with those of the next point, which the next round adds.
                AddQuad(vertexCache.Count - 2);
            }
        }
        if (vertexCache.Count > 0) meshes.Add(Build(mesh: null));
        return length;
    }

    /// <summary>Clears the shared lists, except for the normals.</summary>
    public static void TruncateMeshCache()
    {
        vertexCache.Clear();
        colorCache.Clear();
        uvCache.Clear();
        indexCache.Clear();
    }

    /// <summary>Converts a position on a plane, and its distance from the plane, to three dimensions.</summary>
    static Vector3 OnPlane(PlaneType plane, float a, float b, float offset) => plane switch
    {
        PlaneType.XY => new(a, b, offset),
        PlaneType.XZ => new(a, offset, b),
        _ => new(offset, a, b),
    };

    static void ClearCaches()
    {
        TruncateMeshCache();
        normalCache.Clear();
    }

    /// <summary>
    /// Returns the direction of a line at one of its points, from the previous point to the next. At an open end, the point itself replaces
    /// the missing one.
    /// </summary>
    static Vector2 DirectionAt(List<Vector2> points, int i, bool closed)
    {
        var last = points.Count - 1;
        closed &= last > 0;
        // The first and the last point of a closed line are the same, so the missing neighbour is found at the other end.
        var previous = points[i];
        if (i > 0) previous = points[i - 1];
        else if (closed) previous = points[last - 1];
        var next = points[i];
        if (i < last) next = points[i + 1];
        else if (closed) next = points[1];
        return next - previous;
    }

    /// <summary>
    /// Adds the two vertices of a border point, and adds the distance from the previous point to <paramref name="length"/>.
    /// </summary>
    static void AddBorderPoint(List<Vector2> points, int i, float offset, bool closed, ref float length)
    {
        if (i > 0) length += Vector2.Distance(points[i], points[i - 1]);
        AddPair(new(points[i].X, offset, points[i].Y), DirectionAt(points, i, closed), length);
    }

    /// <summary>
    /// Adds the two vertices of a point, one for each side of the ribbon. Both have the same position. Their normals are the direction of
    /// the line and its opposite, so that the shader can move the vertices apart, at right angles to the line. Their texture coordinates
    /// are the side of the ribbon (0 or 1) and the length of the line up to this point.
    /// </summary>
    static void AddPair(Vector3 vertex, Vector2 direction, float length)
    {
        vertexCache.Add(vertex);
        vertexCache.Add(vertex);
        normalCache.Add(new(direction, 0f));
        normalCache.Add(new(-direction, 0f));
        uvCache.Add(new(0f, length));
        uvCache.Add(new(1f, length));
    }

    /// <summary>Adds two triangles that connect the pair of vertices at index v with the next pair.</summary>
    static void AddQuad(int v) => indexCache.AddRange(v, v + 2, v + 3, v, v + 3, v + 1);

    /// <summary>Copies the shared lists to a mesh and uploads it to the graphics card. Creates the mesh if it is null.</summary>
    /// <param name="calculateNormals">Calculates the normals from the triangles instead of using the list.</param>
    static Mesh Build(Mesh? mesh, bool calculateNormals = false)
    {
        if (mesh == null) mesh = new();
        mesh.Clear();
        mesh.Positions.Set(vertexCache);
        mesh.Normals.Set(normalCache);
        mesh.Uv0.Set(uvCache);
        mesh.SetTriangles(indexCache);
        if (calculateNormals)
        {
            mesh.RecalculateNormals();
            mesh.RecalculateTangents();
        }
        mesh.Upload(dropCopy: true);
        return mesh;
    }
}
