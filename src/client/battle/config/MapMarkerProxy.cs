using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Gives scripts access to the markers of a map.</summary>
public sealed class MapMarkerProxy
{
    readonly MarkerGroup markerGroup = new();

    /// <summary>Does nothing. The method exists for the scripts that call it.</summary>
    public void Init() { }

    public MarkerGroup GetMarkerGroup() => markerGroup;
}
