namespace Trelm.Map;

/// <summary>The lines between the cities of the global map.</summary>
public sealed class GlobalMapData : EngineObject
{
    public Vector2 pivotOffset;
    public List<CityLine> cityLines = [];
}
