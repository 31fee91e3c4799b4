namespace Trelm.Map;

/// <summary>The railways and highways of a map.</summary>
public sealed class SpecialAreaPaths
{
    public readonly List<SpecialAreaPath> paths = [];

    /// <summary>Adds a path with its first point.</summary>
    /// <param name="areaPointIdx">Index in <see cref="AreaCollection.areaPoints"/> of the place at this point.</param>
    public void AddNewPath(Vector2 pos, SpecialPathType type, int areaPointIdx)
    {
        paths.Add(new() { type = type });
        paths[^1].AddPoint(pos, areaPointIdx);
    }

    /// <summary>Adds a point to the end of a path.</summary>
    /// <param name="areaPointIdx">Index in <see cref="AreaCollection.areaPoints"/> of the place at this point.</param>
    /// <param name="pathIdx">Index of the path that gets the point. An index that does not exist stands for the last path.</param>
    public void AddPath(Vector2 pos, int areaPointIdx, int pathIdx)
    {
        if (paths.Count == 0) return;
        var isValidIndex = (uint)pathIdx < (uint)paths.Count;
        var path = isValidIndex ? paths[pathIdx] : paths[^1];
        path.AddPoint(pos, areaPointIdx);
    }

    /// <summary>Reads all railways and highways from the manifest of a map.</summary>
    public void Load(BinaryReader reader, int version)
    {
        for (var count = reader.ReadUInt16(); count > 0; count--)
        {
            var path = new SpecialAreaPath();
            path.Load(reader, version);
            paths.Add(path);
        }
    }

    public void Save(BinaryWriter writer)
    {
        writer.WriteCount16(paths.Count, "special paths");
        foreach (var path in paths) path.Save(writer);
    }
}
