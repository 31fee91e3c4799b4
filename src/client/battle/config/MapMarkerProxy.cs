using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Holds the markers of a map for the scripts.</summary>
public sealed class MapMarkerProxy
{
    readonly MarkerGroup markerGroup = new();

    /// <summary>There is nothing to prepare.</summary>
    public void Init() { }

    public MarkerGroup GetMarkerGroup() => markerGroup;
}
