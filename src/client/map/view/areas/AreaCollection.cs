using System.Collections;

namespace Trelm.Map;

/// <summary>The villages of a map, their roads, and what else its makers have marked. It comes with the map's manifest and doesn't change.</summary>
/// <remarks>Nodes count from <see cref="pivot"/> here, and villages from 0. Lists that answer a question are valid until the next one.</remarks>
public sealed partial class AreaCollection : SectorManagerComponent
{
    /// <summary>The map's node where the collection begins, and its size in nodes.</summary>
    public Int2 pivot, size;

    /// <summary>The village of each node, from 1; 0 for none. Null for a map without villages.</summary>
    public ushort[]? areaIds;
    public List<Area> areas = [];

    /// <summary>By <see cref="AreaHelper.ComposePathKey"/>.</summary>
    public readonly OrderedDictionary<int, AreaPath> areaPaths = [];

    public List<AreaPoint>? areaPoints;
    public List<AreaFogPoint>? fogBuildings, fogBoxes;

    /// <summary>The villages that have a tag, tag by tag.</summary>
    public List<BitArray>? areaTags;

    /// <summary>The villages whose middle lies in each cell.</summary>
    public List<ushort>?[] areaCells = [];
    public Int2 cellSize = new(100, 100), cellPerCollection;

    public readonly SpecialAreaPaths specialAreaPaths = new();

    public AreaCollection()
    {
        type = ComponentType.AreaCollection;
        isBorder = IsBorder;
    }

    public override bool isValid => true;

    public override void Dispose()
    {
        foreach (var path in areaPaths.Values) path.Dispose();
    }
}
