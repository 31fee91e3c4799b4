using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The decorations of a node, such as trees, in the map editor. Their ids differ from those in the game.</summary>
public sealed class ForegroundComponent : MapNodeComponent
{
    /// <summary>Id (x) and rotation in steps of 60 degrees (y) of each decoration, in the order in which they were added.</summary>
    public List<Int2>? foregrounds;

    /// <summary>Bit field that stores <see cref="isCoverdWithBorder"/>.</summary>
    public byte runtimeFlags;

    public ForegroundComponent() => type = ComponentType.Foreground;

    public override bool isValid => foregrounds is { Count: > 0 };

    /// <summary>True when the decorations are marked as covered by a border. The client only stores this mark.</summary>
    public bool isCoverdWithBorder
    {
        get => BitSet.GetBit(runtimeFlags, 1) != 0;
        set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0);
    }

    /// <summary>Adds a decoration.</summary>
    /// <param name="angle">Rotation in steps of 60 degrees.</param>
    /// <param name="allowDuplicated">False to add nothing if the node has the same decoration already.</param>
    public void AddForeground(int id, int angle, bool allowDuplicated)
    {
        foregrounds ??= new(2);
        if (allowDuplicated || IndexOf(id) < 0) foregrounds.Add(new(id, angle));
    }

    public void RemoveForeground(int id)
    {
        var index = IndexOf(id);
        if (index >= 0) foregrounds!.RemoveAt(index);
    }

    public void RemoveForegroundByIndex(int idx) => foregrounds?.RemoveAt(idx);
    public void RemoveAllForegrounds() => foregrounds?.Clear();
    public void ClearForeground() => foregrounds?.Clear();

    public override void Copy(IContainee reference)
    {
        if (reference is ForegroundComponent other) foregrounds = other.isValid ? [.. other.foregrounds!] : null;
    }

    /// <summary>Writes the id and the rotation of each decoration.</summary>
    public override void Save(BinaryWriter bw, int version)
    {
        base.Save(bw, version);
        bw.WriteCount8(foregrounds?.Count ?? 0, "decorations on a node");
        foreach (var (id, angle) in foregrounds ?? [])
        {
            bw.Write(id);
            bw.Write(angle);
        }
    }

    /// <summary>Reads the decorations. Formats before version 6 have one number for id and rotation.</summary>
    public override void Load(BinaryReader br, int version)
    {
        var count = br.ReadByte();
        foregrounds ??= new(count);
        for (var i = 0; i < count; i++)
        {
            var id = br.ReadInt32();
            if (version >= 6)
            {
                var angle = br.ReadInt32();
                foregrounds.Add(new(id, angle));
            }
            else
            {
                // In these formats, the number that was read contains both the id and the rotation.
                ForegroundHelper.GetIdAngle(id, out var unpackedId, out var unpackedAngle);
                foregrounds.Add(new(unpackedId, unpackedAngle));
            }
        }
    }

    int IndexOf(int id) => foregrounds?.FindIndex(entry => entry.X == id) ?? -1;
}
