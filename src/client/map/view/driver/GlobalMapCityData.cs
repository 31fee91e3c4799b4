namespace Trelm.Map;

/// <summary>A city of the global map, and the ids of those near it by their level.</summary>
public sealed class GlobalMapCityData
{
    public int id, level = 1;
    public string name = "";
    public Vector3 pos;
    public List<int> lowLevelNeighbour = [], sameLevelNeighbour = [], higherLevelNeighbour = [];
}
