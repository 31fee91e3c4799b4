using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>
/// Demonstrates Voronoi diagrams, which divide a square into one region for each given point, called a site. The diagram is drawn over the
/// picture of the camera on the same object.
/// </summary>
public sealed class VoronoiDemo : Component
{
    const float PointSize = 0.1f, RayLength = 10f;

    /// <summary>Random sites lie in this inner part of the square, so that its border stays free.</summary>
    const float Inner = 0.95f;

    public int numOfVertice = 20;

    /// <summary>Half the side length of the square.</summary>
    public float size = 10f;

    public int seed;

    /// <summary>
    /// Switches for what is drawn: the sites, the triangles between them, the borders between regions, the corners of each region, the
    /// square, the filled regions, and the neighbours of the selected site.
    /// </summary>
    public bool drawInput = true, drawDelaunay, drawVoronoi = true, drawClipper, drawPolyBounding, drawVoronoiSolid = true, drawNeighbour;

    public int selectSite;

    readonly List<Color> regionColors = [];
    readonly VoronoiHelper voronoiHelper = new();
    Material? lineMaterial;

    public void GenerateRandom()
    {
        RandomSource.Seed(seed);
        List<Vector2> sites = [];
        for (var i = 0; i < numOfVertice; i++)
        {
            var x = RandomSource.Range(-1f, 1f);
            sites.Add(new Vector2(x, RandomSource.Range(-1f, 1f)) * (size * Inner));
        }
        regionColors.Clear();
        foreach (var _ in sites) regionColors.Add(RandomColor());
        Generate(sites);
    }

    /// <summary>
    /// Reads the sites of a diagram. The data contains two numbers that are not used, half the side length of the square, the number of
    /// sites, and the position of each site.
    /// </summary>
    public void Import(BinaryReader reader)
    {
        reader.ReadSingle();
        reader.ReadSingle();
        var side = reader.ReadSingle();
        var count = reader.ReadInt32();
        if (count < 0) throw new InvalidDataException($"A diagram can't have {count} sites.");
        List<Vector2> sites = [];
        List<Color> colors = [];
        for (var i = 0; i < count; i++)
        {
            sites.Add(new(reader.ReadSingle(), reader.ReadSingle()));
            colors.Add(RandomColor());
        }
        size = side;
        regionColors.Clear();
        regionColors.AddRange(colors);
        Generate(sites);
    }

    protected override void OnStarted() => lineMaterial = new(Shader.Find("Unlit/Transparent Colored"));
    protected override void OnEnabled() => Camera.AfterRender += Draw;
    protected override void OnDisabled() => Camera.AfterRender -= Draw;

    static Color RandomColor() => Color.FromHsv(RandomSource.Value, RandomSource.Value, RandomSource.Value);

    void Generate(List<Vector2> sites) => voronoiHelper.GenerateVoronoi(sites, new(-size), new(size), -1f);

    void Draw(Camera seen)
    {
        if (seen.Object != Object || voronoiHelper.voronoiDiagram is not { } diagram || lineMaterial is null) return;
        Immediate.Open(seen, lineMaterial);
        DrawRegions(diagram);
        DrawPoints(diagram);
        DrawLines(diagram);
        Immediate.Close();
    }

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
            foreach (var site in diagram.GetNeighbours(selectSite, voronoiHelper.boundMin, voronoiHelper.boundMax)) DrawSite(site);
        }
        Immediate.End();
    }

    void DrawSite(int site)
    {
        var corners = voronoiHelper.regions[site];
        for (var i = 0; i < corners.Count; i++) DrawHelper.DrawTriangle(voronoiHelper.voronoiDiagram!.Sites[site], corners[i], corners[(i + 1) % corners.Count]);
    }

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

    void DrawLines(VoronoiDiagram diagram)
    {
        Immediate.Begin(Immediate.Shape.Lines);
        Immediate.Color = Color.Green;
        if (drawVoronoi)
            foreach (var edge in diagram.Edges)
            {
                var from = diagram.Vertices[edge.First];
                DrawHelper.DrawLine(from, edge.Kind == VoronoiDiagram.EdgeKind.Segment ? diagram.Vertices[edge.Second] : from + edge.Direction * RayLength);
            }
        Immediate.Color = Color.Red;
        if (drawDelaunay)
            for (var i = 0; i < diagram.Triangles.Count; i += 3)
                DrawHelper.DrawTriangleWireframe(diagram.Sites[diagram.Triangles[i]], diagram.Sites[diagram.Triangles[i + 1]], diagram.Sites[diagram.Triangles[i + 2]]);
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
