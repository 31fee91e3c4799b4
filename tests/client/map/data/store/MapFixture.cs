using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Base class of tests with small maps. A map is created as in the map editor, exported for the game, and then loaded as the game does it.
/// </summary>
public abstract class MapFixture : LoadingFixture
{
    protected MapFixture() => Clock.Stepped = true;

    /// <summary>Creates a map with blank nodes for the map editor. Its files are written to the folder of the test.</summary>
    /// <param name="width">Width of the map in nodes.</param>
    /// <param name="height">Height of the map in nodes.</param>
    /// <param name="tile">Width and height of a tile in nodes.</param>
    /// <param name="tilesPerSectorX">Width of a sector in tiles.</param>
    /// <param name="tilesPerSectorY">Height of a sector in tiles.</param>
    protected MapInfo Create(string name, int width, int height, int tile, int tilesPerSectorX = 1, int tilesPerSectorY = 1)
    {
        var map = new MapInfo { mapAssetPath = $"{Folder}/{name}.asset" };
        map.Create(width, height, tile, tile, tilesPerSectorX, tilesPerSectorY);
        map.LoadAll(editor: true);
        return map;
    }

    /// <summary>Exports a map for the game, and returns the asset with which the game loads it.</summary>
    /// <param name="damage">Receives the name and the contents of each file, and returns the contents that the game will read.</param>
    internal static MapInfo Publish(MapInfo map, Func<string, byte[], byte[]>? damage = null)
    {
        var files = new SectorLoader();
        files.Load(map.mapAssetPath, MapInfo.GetFolderPath(map.mapAssetPath!));
        map.mapDataEditor!.ExportRuntime(files);
        foreach (var file in Directory.GetFiles(files.sectorFilePath).Append(files.manifestFileName))
        {
            var bytes = File.ReadAllBytes(file);
            Manager.AddAsset(file.ToLowerInvariant(), new TextAsset(damage?.Invoke(Path.GetFileName(file), bytes) ?? bytes));
        }
        return new() { mapAssetPath = map.mapAssetPath, cacheBufferSize = map.cacheBufferSize, foregroundInfo = map.foregroundInfo };
    }
}
