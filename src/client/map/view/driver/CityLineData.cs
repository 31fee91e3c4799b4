namespace Trelm.Map;

/// <summary>A leg of a route.</summary>
public sealed class CityLineData
{
    public MapLines? mapLines;

    /// <summary>The route runs against the line.</summary>
    public bool isReverse;
}
