namespace Trelm.Map;

/// <summary>A railway or a highway that runs through marked places of the map.</summary>
public sealed class SpecialAreaPath
{
    readonly MapLines line = new();

    /// <summary>For each point of the path, the index in <see cref="AreaCollection.areaPoints"/> of the place there.</summary>
    public readonly List<int> areaPointIdxs = [];

    public SpecialPathType type = SpecialPathType.Railway;

    /// <summary>The points that define the path.</summary>
    public List<Vector2> position => line.positions;

    /// <summary>The direction of the path at each of its points.</summary>
    public List<Vector2> dir => line.dirs;

    public bool IsValid() => line.IsValid();

    /// <inheritdoc cref="MapLines.GetDetailPosition"/>
    public List<Vector2>? GetDetailPosition(float scale) => line.GetDetailPosition(scale);

    /// <inheritdoc cref="MapLines.GetMesh"/>
    public Mesh? GetMesh(float scale) => line.GetMesh(scale);

    /// <summary>Adds a point to the end of the path.</summary>
    /// <param name="areaPointIdx">Index in <see cref="AreaCollection.areaPoints"/> of the place at this point.</param>
    public void AddPoint(Vector2 pos, int areaPointIdx)
    {
        // The index -1 appends the point.
        line.AddPoint(pos, idx: -1);
        areaPointIdxs.Add(areaPointIdx);
    }

    /// <summary>Reads the path from the manifest of a map.</summary>
    /// <param name="version">Version of the manifest. It makes no difference, because the format of a path has never changed.</param>
    public void Load(BinaryReader reader, int version)
    {
        type = (SpecialPathType)reader.ReadUInt16();
        for (var count = reader.ReadUInt16(); count > 0; count--)
        {
            position.Add(new(reader.ReadSingle(), reader.ReadSingle()));
            dir.Add(new(reader.ReadSingle(), reader.ReadSingle()));
            areaPointIdxs.Add(reader.ReadInt32());
        }
    }

    /// <summary>Writes the path to the manifest of a map.</summary>
    public void Save(BinaryWriter writer)
    {
        writer.Write((ushort)type);
        writer.WriteCount16(position.Count, "points of a special path");
        for (var i = 0; i < position.Count; i++)
        {
            writer.Write(position[i].X);
            writer.Write(position[i].Y);
            writer.Write(dir[i].X);
            writer.Write(dir[i].Y);
            writer.Write(areaPointIdxs[i]);
        }
    }
}
