namespace Trelm.Map;

/// <summary>A line between two cities of the global map.</summary>
public sealed class CityLine
{
    /// <summary>Indices of the two cities.</summary>
    public int startIdx, endIdx;
    public CityLineLayer layer;
    public MapLines line = new();

    public void AddPoint(Vector2 pos, int idx) => line.AddPoint(pos, idx);
    public void RemovePoint(int idx) => line.RemovePoint(idx);
}
