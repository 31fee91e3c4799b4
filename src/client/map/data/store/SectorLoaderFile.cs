namespace Trelm.Map;

/// <summary>Reads the files of a map directly from the disk, for the map editor.</summary>
public sealed class SectorLoaderFile : SectorLoader
{
    public override byte[]? LoadManifest() => Read(manifestFileName);
    public override byte[]? LoadSector(int idx) => Read(GetSectorPath(idx));
    public override void PreLoadSectorAsync(int idx) { }

    static byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;
}
