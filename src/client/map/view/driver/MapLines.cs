namespace Trelm.Map;

/// <summary>A smooth line over the map, drawn as a ribbon.</summary>
public sealed class MapLines
{
    /// <summary>Its points, and the direction at each.</summary>
    public List<Vector2> positions = [], dirs = [];

    /// <summary>Several lines in one, for a route.</summary>
    public static Mesh? customMeshLine;

    public bool IsValid() => positions.Count > 1;

    /// <param name="idx">Where to insert it; anything else appends.</param>
    public void AddPoint(Vector2 pos, int idx) { }

    public void RemovePoint(int idx) { }

    /// <summary>Made on the first call, whose scale counts; null for no line.</summary>
    public Mesh? GetMesh(float scale) => null;

    /// <summary>The line's first point, and its direction in degrees.</summary>
    public void GetStartPosDir(out Vector3 position, out float angle) => (position, angle) = (default, 0f);

    /// <summary>The line's last point, and its direction in degrees.</summary>
    public void GetEndPosDir(out Vector3 position, out float angle) => (position, angle) = (default, 0f);

    /// <summary>Joins the first lines of an array into <see cref="customMeshLine"/>.</summary>
    public static Mesh? MergeLineMesh(CityLineData?[] cityLineData, int length, float scale) => customMeshLine;
}
