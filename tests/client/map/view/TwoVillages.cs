using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Creates a map of 32 x 32 nodes with a village in each half, a railway between their centres, and a highway across the railway. The map
/// is meant for tests that draw, or that run scripts.
/// </summary>
static class TwoVillages
{
    const int Size = 32, Row = 16;

    /// <summary>Creates the map and exports it for the game.</summary>
    /// <param name="folder">Folder in which the files of the map are written.</param>
    /// <param name="change">Changes the nodes before the map is exported for the game.</param>
    public static MapInfo Make(string folder, Action<SectorManagerEditor>? change = null)
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        Clock.Stepped = true;
        var editorMap = new MapInfo { mapAssetPath = $"{folder}/isle.asset" };
        editorMap.Create(width: Size, height: Size, nodesPerTileX: Size, nodesPerTileY: Size, tilesPerSectorX: 1, tilesPerSectorY: 1);
        editorMap.LoadAll(editor: true);
        editorMap.mapDataEditor!.AddComponent(CreateVillages());
        change?.Invoke(editorMap.mapDataEditor);
        var map = MapFixture.Publish(editorMap);
        map.nodePerMap = new(Size, Size);
        return map;
    }

    /// <summary>Creates both villages, the railway between them, and the highway.</summary>
    static AreaCollection CreateVillages()
    {
        var villages = new AreaCollection { size = new(Size, Size), areaIds = new ushort[Size * Size] };

        // Village 0 covers the left half of the map, and village 1 the right half. Only areaIds contains the index of the village plus 1,
        // because 0 stands for no village there.
        for (var node = 0; node < villages.areaIds.Length; node++) villages.areaIds[node] = (ushort)(node % Size < Size / 2 ? 1 : 2);
        for (ushort i = 0; i < 2; i++)
        {
            var neighbour = (ushort)(1 - i);
            var village = new Area
            {
                centerX = (short)(Size / 4 + i * Size / 2),
                centerY = Row,
                totalCount = Size * Size / 2,
                validCount = Size * Size / 2,
                neighbours = [neighbour],
            };
            villages.areas.Add(village);
        }

        // The railway leads to the west, from village 1 to village 0. The centres are in the columns 24 and 8, and the railway consists of
        // the nodes between them. POS_90 is the west, because angles are counted counter-clockwise from the north.
        const int FirstColumn = 23, LastColumn = 9;
        var railway = new AreaPath
        {
            startAreaId = 1,
            startNodeIdx = villages.GetLocalIndex(FirstColumn, Row),
            pathType = (int)SpecialPathType.Railway,
        };
        for (var column = FirstColumn; column > LastColumn; column--) railway.AddPathPoint(AreaPath.PathDir.POS_90);
        villages.AddAreaPath(areaFrom: 1, areaTo: 0, railway);

        // Start a highway south of the railway, and add its other end to the north of it. Each point has the index of a marked place of the
        // map. This map has no such places, so the index has no meaning here.
        const int NoPlace = 0;
        villages.specialAreaPaths.AddNewPath(new(0f, -10f), SpecialPathType.Highway, areaPointIdx: NoPlace);
        villages.specialAreaPaths.AddPath(new(0f, 10f), areaPointIdx: NoPlace, pathIdx: 0);
        return villages;
    }
}
