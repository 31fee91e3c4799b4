namespace Trelm.Map;

/// <summary>The markers of a map. Each marks a node as the place of a decoration, or as shallow water.</summary>
public sealed class MarkerGroup
{
    public readonly List<MarkerData> markerData = [];

    public void Add(MarkerData data) => markerData.Add(data);
    public void Remove(MarkerData data) => markerData.Remove(data);
}
