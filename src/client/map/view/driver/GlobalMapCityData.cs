namespace Trelm.Map;

/// <summary>
/// A city of the global map, with the ids of its neighbours in three lists: those of a lower, of the same and of a higher level.
/// </summary>
public sealed class GlobalMapCityData
{
    public int id, level = 1;
    public string name = "";
    public Vector3 pos;
    public List<int> lowLevelNeighbour = [], sameLevelNeighbour = [], higherLevelNeighbour = [];
}
