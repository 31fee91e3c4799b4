namespace Trelm.Map;

/// <summary>The villages of a city in play, and the territories that they form. The place of its answers: there are no villages yet.</summary>
public sealed class AreaCollectionInstance
{
    /// <summary>By its number from 0; null for an unknown one.</summary>
    public AreaInstance? GetAreaFromIdx(int areaIdx) => null;

    /// <summary>Makes the territory anew from these villages.</summary>
    public void InitUnion(int unionId, List<int> baseIdxs, List<int> otherIdxs) { }

    public void SetUnionColor(int unionId, Color inner, Color outer) { }

    /// <summary>False where the territory has the village already.</summary>
    public bool ExpandUnion(int unionId, int areaIdx, bool isBase, bool animating) => false;

    /// <summary>False where no territory has the village.</summary>
    public bool CollapseUnion(int unionId, int areaIdx, bool animating) => false;

    /// <summary>Whether a way over neighbours leads to a base.</summary>
    public bool IsConnectedToUnion(int unionId, int areaIdx) => false;
}
