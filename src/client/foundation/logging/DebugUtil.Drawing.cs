namespace Trelm.Foundation;

public static partial class DebugUtil
{
    /// <summary>Number of lines that can be drawn in one frame. Further lines replace the first ones.</summary>
    const int MeshCount = 4096;

    /// <summary>Distance by which lines are drawn too high, so that the ground does not hide them.</summary>
    const float HeightAboveGround = 0.05f;

    /// <summary>Half the width of a line, in world units.</summary>
    const float HalfWidth = 0.03f;

    static readonly Mesh?[] meshes = new Mesh?[MeshCount];
    static readonly PropertyBlock block = new();
    static readonly int colorId = ShaderProperty.Id("_Color");
    static Material? lineMaterial;
    static int meshIndex;

    /// <summary>The camera that the debug lines face. The map sets it; without it, no lines are drawn.</summary>
    [NotExposed] public static Camera? Viewer { get; set; }

    /// <summary>True when debug lines, boxes and circles are drawn.</summary>
    public static bool debugDraw { get; set; }

    /// <summary>Draws the twelve edges of a box.</summary>
    public static void DrawBounds(Bounds bounds, Color color)
    {
        if (!debugDraw) return;
        // The index of a corner has one bit for each axis (x, y and z). The bit is set if the corner is on the upper side of that axis. An
        // edge connects two corners whose indices differ in one bit.
        for (var corner = 0; corner < 8; corner++)
        {
            for (var axisBit = 1; axisBit < 8; axisBit <<= 1)
            {
                var isOnLowerSide = (corner & axisBit) == 0;
                if (isOnLowerSide) GraphicsDraw(Corner(corner), Corner(corner | axisBit), color);
            }
        }

        Vector3 Corner(int bits) => new(
            (bits & 1) == 0 ? bounds.Min.X : bounds.Max.X,
            (bits & 2) == 0 ? bounds.Min.Y : bounds.Max.Y,
            (bits & 4) == 0 ? bounds.Min.Z : bounds.Max.Z);
    }

    [NotExposed]
    public static void DrawLine(Vector3 a, Vector3 b, Color color)
    {
        if (debugDraw) GraphicsDraw(a, b, color);
    }

    /// <summary>Draws a circle on the ground, simplified to a hexagon. The parameter <paramref name="num"/> has no effect.</summary>
    [NotExposed]
    public static void DrawCircle(Vector3 pos, float radius, Color color, int num)
    {
        if (!debugDraw) return;
        var corner = pos + Vector3.UnitZ * radius;
        for (var angle = 60f; angle <= 360f; angle += 60f)
        {
            var nextCorner = pos + Rotation.Euler(0f, angle, 0f).Forward() * radius;
            GraphicsDraw(corner, nextCorner, color);
            corner = nextCorner;
        }
    }

    /// <summary>Draws a line for this frame only, as a thin ribbon that faces the camera.</summary>
    [NotExposed]
    public static void GraphicsDraw(Vector3 a, Vector3 b, Color color)
    {
        var camera = Viewer;
        if (camera == null) return;
        if (lineMaterial == null) lineMaterial = new(Shader.Find("Unlit/Color"));

        // A mesh is read only when the frame is drawn, so each line of a frame needs a mesh of its own.
        ref var mesh = ref meshes[meshIndex];
        meshIndex = (meshIndex + 1) % MeshCount;
        if (mesh == null) mesh = new() { Dynamic = true };

        var up = Vector3.UnitY * HeightAboveGround;
        // The ribbon is widened at right angles to the line and to the view, so the camera sees its full width.
        var side = Vector3.Cross((b - a).Normalised(), -camera.Transform.Forward) * HalfWidth;
        mesh.Clear();
        mesh.Positions.Set([a + up - side, a + up + side, b + up + side, b + up - side]);
        mesh.SetQuads();
        block.SetColor(colorId, color);
        Graphics.DrawMesh(mesh, Matrix.Identity, lineMaterial, block: block);
    }
}
