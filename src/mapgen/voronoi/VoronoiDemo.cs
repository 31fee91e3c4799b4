using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>
/// Demonstrates Voronoi diagrams, which divide a square into one region for each given point, called a site. The diagram is drawn over the
/// picture of the camera on the same object.
/// </summary>
public sealed class VoronoiDemo : Component
{
    /// <summary>Half the side length of the squares that show points.</summary>
    const float PointSize = 0.1f;

    /// <summary>Length with which borders that have no end are drawn.</summary>
    const float RayLength = 10f;

    /// <summary>Random sites lie in this inner part of the square, so that its border stays free.</summary>
    const float InnerPart = 0.95f;

    /// <summary>Number of random sites.</summary>
    public int numOfVertice = 20;

    /// <summary>Half the side length of the square that the diagram divides.</summary>
    public float size = 10f;

    public int seed;

    /// <summary>Draws the sites.</summary>
    public bool drawInput = true;

    /// <summary>Draws the triangles between the sites.</summary>
    public bool drawDelaunay;

    /// <summary>Draws the borders between the regions.</summary>
    public bool drawVoronoi = true;

    /// <summary>Draws the corners of each region.</summary>
    public bool drawClipper;

    /// <summary>Draws the outline of the square that the diagram divides.</summary>
    public bool drawPolyBounding;

    /// <summary>Fills each region with its colour.</summary>
    public bool drawVoronoiSolid = true;

    /// <summary>Fills the regions next to the selected site in red.</summary>
    public bool drawNeighbour;

    /// <summary>Index of the selected site, which is one of the points that have a region of their own.</summary>
    public int selectSite;

    readonly List<Color> regionColors = [];
    readonly VoronoiHelper voronoiHelper = new();
    Material? lineMaterial;

    /// <summary>Creates a diagram with random sites.</summary>
    public void GenerateRandom()
    {
        RandomSource.Seed(seed);
        List<Vector2> sites = [];
        for (var i = 0; i < numOfVertice; i++)
        {
            var x = RandomSource.Range(-1f, 1f);
            var y = RandomSource.Range(-1f, 1f);
            sites.Add(new Vector2(x, y) * (size * InnerPart));
        }
        regionColors.Clear();
        foreach (var _ in sites) regionColors.Add(RandomColor());
        Generate(sites);
    }

    /// <summary>
    /// Reads the sites of a diagram. The data begins with two numbers that are not used. Then follow half the side length of the square,
    /// the number of sites, and the position of each site.
    /// </summary>
    public void Import(BinaryReader reader)
    {
        // Skip the two numbers that are not used.
        reader.ReadSingle();
        reader.ReadSingle();
        var newSize = reader.ReadSingle();
        var count = reader.ReadInt32();
        if (count < 0) throw new InvalidDataException($"A diagram can't have {count} sites.");
        List<Vector2> sites = [];
        List<Color> colors = [];
        for (var i = 0; i < count; i++)
        {
            sites.Add(new(reader.ReadSingle(), reader.ReadSingle()));
            colors.Add(RandomColor());
        }
        size = newSize;
        regionColors.Clear();
        regionColors.AddRange(colors);
        Generate(sites);
    }

    protected override void OnStarted() => lineMaterial = new(Shader.Find("Unlit/Transparent Colored"));
    protected override void OnEnabled() => Camera.AfterRender += Draw;
    protected override void OnDisabled() => Camera.AfterRender -= Draw;

    static Color RandomColor() => Color.FromHsv(RandomSource.Value, RandomSource.Value, RandomSource.Value);

    /// <summary>Creates the diagram. The negative radius means that the square is divided, and not a circle.</summary>
    void Generate(List<Vector2> sites) => voronoiHelper.GenerateVoronoi(sites, new(-size), new(size), circleBoundingRadius: -1f);

    /// <summary>Draws the diagram after the camera on the same object has rendered its picture.</summary>
    void Draw(Camera seen)
    {
        if (seen.Object != Object || voronoiHelper.voronoiDiagram is not { } diagram || lineMaterial is null) return;
        Immediate.Open(seen, lineMaterial);
        DrawRegions(diagram);
        DrawPoints(diagram);
        DrawLines(diagram);
        Immediate.Close();
    }

    /// <summary>Fills the regions.</summary>
    void DrawRegions(VoronoiDiagram diagram)
    {
        Immediate.Begin(Immediate.Shape.Triangles);
        if (drawVoronoiSolid)
            for (var site = 0; site < diagram.Sites.Count; site++)
            {
                Immediate.Color = regionColors[site];
                DrawSite(site);
            }
        if (drawNeighbour && (uint)selectSite < (uint)diagram.Sites.Count)
        {
            Immediate.Color = Color.Red;
            var neighbours = diagram.GetNeighbours(selectSite, voronoiHelper.boundMin, voronoiHelper.boundMax);
            foreach (var site in neighbours) DrawSite(site);
        }
        Immediate.End();
    }

    /// <summary>Fills the region of a site with triangles that have the site as a common corner.</summary>
    void DrawSite(int site)
    {
        var center = voronoiHelper.voronoiDiagram!.Sites[site];
        var corners = voronoiHelper.regions[site];
        for (var i = 0; i < corners.Count; i++) DrawHelper.DrawTriangle(center, corners[i], corners[(i + 1) % corners.Count]);
    }

    /// <summary>Draws the corners of the regions and the sites.</summary>
    void DrawPoints(VoronoiDiagram diagram)
    {
        Immediate.Begin(Immediate.Shape.Quads);
        if (drawVoronoi) Show(diagram.Vertices, Color.Red);
        if (drawInput) Show(diagram.Sites, Color.Yellow);
        if (drawClipper) Show(voronoiHelper.regions.SelectMany(static region => region), Color.Blue);
        Immediate.End();

        static void Show(IEnumerable<Vector2> points, Color color)
        {
            Immediate.Color = color;
            foreach (var point in points) DrawHelper.DrawPoint(point, PointSize);
        }
    }

    /// <summary>Draws the borders between the regions, the triangles between the sites, and the square.</summary>
    void DrawLines(VoronoiDiagram diagram)
    {
        Immediate.Begin(Immediate.Shape.Lines);
        Immediate.Color = Color.Green;
        if (drawVoronoi)
            foreach (var edge in diagram.Edges)
            {
                // Edges at the border of the diagram have only one end, and are drawn as rays.
                var start = diagram.Vertices[edge.First];
                var isSegment = edge.Kind == VoronoiDiagram.EdgeKind.Segment;
                var end = isSegment ? diagram.Vertices[edge.Second] : start + edge.Direction * RayLength;
                DrawHelper.DrawLine(start, end);
            }
        Immediate.Color = Color.Red;
        if (drawDelaunay)
            for (var i = 0; i < diagram.Triangles.Count; i += 3)
            {
                var a = diagram.Sites[diagram.Triangles[i]];
                var b = diagram.Sites[diagram.Triangles[i + 1]];
                var c = diagram.Sites[diagram.Triangles[i + 2]];
                DrawHelper.DrawTriangleWireframe(a, b, c);
            }
        Immediate.Color = new(0f, 1f, 1f);
        if (drawPolyBounding)
        {
            // The last corner is the same as the first, so the lines form a closed outline.
            var corners = voronoiHelper.polyBounding;
            for (var i = 1; i < corners.Count; i++) DrawHelper.DrawLine(corners[i - 1], corners[i]);
        }
        Immediate.End();
    }
}
