namespace Trelm.Map;

/// <summary>One part of a route over the global map: the line between two neighbouring cities.</summary>
public sealed class CityLineData
{
    public MapLines? mapLines;

    /// <summary>True when the route follows the line from its end to its start.</summary>
    public bool isReverse;
}
