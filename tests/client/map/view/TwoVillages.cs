using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>A map of 32 x 32 nodes: a village in each half, a railway between their middles, and a highway across it. For tests that draw, or that run scripts.</summary>
static class TwoVillages
{
    const int Size = 32, Row = 16;

    /// <param name="change">Changes its nodes.</param>
    public static MapInfo Make(string folder, Action<SectorManagerEditor>? change = null)
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        Clock.Stepped = true;
        var made = new MapInfo { mapAssetPath = $"{folder}/isle.asset" };
        made.Create(Size, Size, Size, Size, 1, 1);
        made.LoadAll(editor: true);
        AreaCollection land = new() { size = new(Size, Size), areaIds = new ushort[Size * Size] };
        for (var node = 0; node < land.areaIds.Length; node++) land.areaIds[node] = (ushort)(node % Size < Size / 2 ? 1 : 2);
        for (ushort i = 0; i < 2; i++) land.areas.Add(new() { centerX = (short)(8 + 16 * i), centerY = Row, totalCount = 512, validCount = 512, neighbours = [(ushort)(1 - i)] });
        AreaPath railway = new() { startAreaId = 1, startNodeIdx = land.GetLocalIndex(23, Row), pathType = 1 };
        for (var step = 0; step < 14; step++) railway.AddPathPoint(AreaPath.PathDir.POS_90);
        land.AddAreaPath(1, 0, railway);
        land.specialAreaPaths.AddNewPath(new(0f, -10f), SpecialPathType.Highway, 0);
        land.specialAreaPaths.AddPath(new(0f, 10f), 0, 0);
        made.mapDataEditor!.AddComponent(land);
        change?.Invoke(made.mapDataEditor);
        var map = MapFixture.Publish(made);
        map.nodePerMap = new(Size, Size);
        return map;
    }
}
