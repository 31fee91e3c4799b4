using System.Collections;

namespace Trelm.Map;

/// <summary>
/// The villages of a map, their roads, and other places that the makers of the map have marked. The collection is loaded with the map's
/// manifest and does not change.
/// </summary>
/// <remarks>
/// Nodes are counted from <see cref="pivot"/>, and villages from 0. A list that a query returns is only valid until the next query.
/// </remarks>
public sealed partial class AreaCollection : SectorManagerComponent
{
    /// <summary>The node of the map at which the collection begins.</summary>
    public Int2 pivot;

    /// <summary>Size of the collection in nodes.</summary>
    public Int2 size;

    /// <summary>
    /// For each node, the index of its village plus 1, or 0 for a node without a village. Null for a map without villages.
    /// </summary>
    public ushort[]? areaIds;

    public List<Area> areas = [];

    /// <summary>The roads. <see cref="AreaHelper.ComposePathKey"/> makes the key from the two villages.</summary>
    public readonly OrderedDictionary<int, AreaPath> areaPaths = [];

    /// <summary>The places that railways and highways run through.</summary>
    public List<AreaPoint>? areaPoints;

    /// <summary>The buildings and boxes that are hidden in the fog of war.</summary>
    public List<AreaFogPoint>? fogBuildings, fogBoxes;

    /// <summary>One array for each tag, with a bit for each village that is set when the village has the tag.</summary>
    public List<BitArray>? areaTags;

    /// <summary>
    /// For each cell, the villages whose centre lies in the cell. Cells are rectangles into which the collection is divided, so that the
    /// villages in view are found without checking all villages.
    /// </summary>
    public List<ushort>?[] areaCells = [];

    /// <summary>Size in nodes of one of the cells into which the collection is divided (see <see cref="areaCells"/>).</summary>
    public Int2 cellSize = new(100, 100);

    /// <summary>Number of columns and rows of cells (see <see cref="areaCells"/>).</summary>
    public Int2 cellPerCollection;

    /// <summary>The railways and highways.</summary>
    public readonly SpecialAreaPaths specialAreaPaths = new();

    public AreaCollection()
    {
        type = ComponentType.AreaCollection;
        villageBorderCheck = IsBorder;
    }

    public override bool isValid => true;

    public override void Dispose()
    {
        foreach (var path in areaPaths.Values) path.Dispose();
    }
}
