using Trelm.Map;

namespace Trelm.MapGen;

/// <summary>
/// Marks the coast of a map, where land and sea meet, and lets it grow into the sea at random. The map is processed sector by sector.
/// </summary>
/// <remarks>
/// Neighbouring nodes in other sectors are ignored, so the coast can have gaps between two sectors. A map with a single sector has no such
/// gaps.
/// </remarks>
public sealed partial class CoastlineGenerator
{
    /// <summary>In each step of growth, one of this many sea nodes next to the coast becomes coast as well.</summary>
    const int GrowthChance = 4;

    /// <summary>The coast nodes of the current sector.</summary>
    readonly List<Int2> coastlines = new(2048);

    /// <summary>The sea nodes next to the coast. Each step of growth turns some of them into coast.</summary>
    readonly List<Int2> shallows = new(2048);

    /// <summary>The map that is being processed.</summary>
    public SectorManagerEditor? mapDataEditor { get; private set; }

    /// <summary>Marks the coast of a whole map on the processor.</summary>
    /// <param name="level">Number of steps by which the coast grows into the sea.</param>
    public void GenerateCoastline(SectorManagerEditor mgr, int level) => ForEachSector(mgr, sector => GenerateCoastline(sector, level));

    /// <summary>Loads each sector of a map, changes and saves it. A sector that was not loaded before is unloaded again.</summary>
    void ForEachSector(SectorManagerEditor mgr, Action<SectorT<MapNodeEditor>> work)
    {
        mapDataEditor = mgr;
        for (var idx = 0; idx < mgr.config.sectorsPerMap; idx++)
        {
            var sector = mgr.GetSector(idx)!;
            var wasLoaded = sector.isLoaded;
            sector.Reload(forcePrepareAllTiles: true);
            work(sector);
            if (wasLoaded) sector.Save();
            else sector.Unload(save: true);
        }
    }

    /// <summary>Finds the coast of one sector, and sets the flags isCoastline and isNearOcean of its nodes.</summary>
    /// <param name="level">Number of steps by which the coast grows into the sea.</param>
    void GenerateCoastline(SectorT<MapNodeEditor> sector, int level)
    {
        coastlines.Clear();
        foreach (var coord in NodesOf(sector)) MarkCoast(sector, coord);
        for (var step = 0; step < level; step++) GrowCoast(sector);
        foreach (var coord in NodesOf(sector)) SetProcessed(coord, false);
    }

    /// <summary>Marks a sea node next to land as coast, and a land node next to the sea as near the ocean.</summary>
    void MarkCoast(SectorT<MapNodeEditor> sector, Int2 coord)
    {
        var node = mapDataEditor!.GetNode(coord.X, coord.Y);
        var isBetweenLandAndSea = false;
        foreach (var neighbour in NeighboursOf(sector, coord))
            isBetweenLandAndSea |= mapDataEditor.GetNode(neighbour.X, neighbour.Y).isOcean != node.isOcean;
        // GrowCoast() marks the nodes that it has collected with this flag, so clear the flag before.
        node.isProcessed = false;
        node.isNearOcean = isBetweenLandAndSea && !node.isOcean;
        if (isBetweenLandAndSea && node.isOcean)
        {
            node.isCoastline = true;
            coastlines.Add(coord);
        }
        mapDataEditor.SetNode(coord.X, coord.Y, node, markDirty: true);
    }

    /// <summary>Lets the coast grow by one step into the sea.</summary>
    void GrowCoast(SectorT<MapNodeEditor> sector)
    {
        // Collect the sea nodes next to the coast. The isProcessed flag ensures that each of them is collected only once.
        shallows.Clear();
        foreach (var coord in coastlines)
            foreach (var neighbour in NeighboursOf(sector, coord))
            {
                if (mapDataEditor!.GetNode(neighbour.X, neighbour.Y) is not { isOcean: true, isProcessed: false }) continue;
                SetProcessed(neighbour, true);
                shallows.Add(neighbour);
            }

        // Turn a random part of these nodes into coast.
        foreach (var coord in shallows)
        {
            var node = mapDataEditor!.GetNode(coord.X, coord.Y);
            node.isProcessed = false;
            if (RandomSource.Range(0, GrowthChance) == 0)
            {
                node.isCoastline = true;
                coastlines.Add(coord);
            }
            mapDataEditor.SetNode(coord.X, coord.Y, node, markDirty: true);
        }
    }

    /// <summary>Sets the temporary flag of a node that says whether the node was already handled.</summary>
    void SetProcessed(Int2 coord, bool processed)
    {
        var node = mapDataEditor!.GetNode(coord.X, coord.Y);
        if (node.isProcessed == processed) return;
        node.isProcessed = processed;
        mapDataEditor.SetNode(coord.X, coord.Y, node, markDirty: true);
    }

    /// <summary>Returns the map coordinates of all valid nodes in a sector.</summary>
    IEnumerable<Int2> NodesOf(SectorT<MapNodeEditor> sector)
    {
        var config = mapDataEditor!.config;
        for (var y = 0; y < config.nodesPerSectorY; y++)
            for (var x = 0; x < config.nodesPerSectorX; x++)
            {
                var coord = mapDataEditor.MapFromSectorCoord(sector.coord.X, sector.coord.Y, x, y);
                // The last sectors of a map extend beyond its edge, where there are no nodes.
                if (IsInSector(sector, coord) && mapDataEditor.GetNode(coord.X, coord.Y).isValid) yield return coord;
            }
    }

    /// <summary>Returns the map coordinates of a node's neighbours that lie in the same sector.</summary>
    IEnumerable<Int2> NeighboursOf(SectorT<MapNodeEditor> sector, Int2 coord)
    {
        for (var direction = 0; direction < 6; direction++)
        {
            var neighbour = mapDataEditor!.GetNodeNeighbourCoord(coord, direction);
            if (IsInSector(sector, neighbour)) yield return neighbour;
        }
    }

    bool IsInSector(SectorT<MapNodeEditor> sector, Int2 coord) =>
        mapDataEditor!.IsCoordInSector(coord.X, coord.Y, sector.coord.X, sector.coord.Y);
}
