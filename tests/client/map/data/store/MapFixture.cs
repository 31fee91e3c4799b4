using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Small maps, written by the map tools' store and read by the game's.</summary>
public abstract class MapFixture : LoadingFixture
{
    protected MapFixture() => Clock.Stepped = true;

    /// <summary>An empty map for the tools, in memory, with folders of its own.</summary>
    protected MapInfo Create(string name, int width, int height, int tile, int tilesPerSectorX = 1, int tilesPerSectorY = 1)
    {
        var map = new MapInfo { mapAssetPath = $"{Folder}/{name}.asset" };
        map.Create(width, height, tile, tile, tilesPerSectorX, tilesPerSectorY);
        map.LoadAll(editor: true);
        return map;
    }

    /// <summary>Writes the map for the game and opens it there.</summary>
    /// <param name="damage">Changes the bytes of a file on their way, by its name.</param>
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
