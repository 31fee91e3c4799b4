namespace Trelm.Map;

/// <summary>Something that a map's manifest holds besides the map's sizes. Villages with their roads are the only kind so far.</summary>
/// <remarks>Records have no common length: after one of an unknown type nothing can be read any more.</remarks>
public class SectorManagerComponent : IContainee, IDisposable
{
    public enum ComponentType : byte { Default, AreaCollection = 3, Max = 15 }

    public ComponentType type;

    /// <summary>The map that has it.</summary>
    public SectorManager? manager;

    public virtual bool isValid => false;

    public virtual void Copy(IContainee reference) { }

    /// <summary>Writes the record, its type first.</summary>
    public virtual void Save(BinaryWriter writer, int version) => writer.Write((ushort)type);

    /// <summary>Reads the record from after its type.</summary>
    /// <param name="version">The manifest's.</param>
    public virtual void Load(BinaryReader reader, int version) { }

    public virtual void Refresh(object holder) { }
    public virtual void Dispose() { }

    /// <summary>Reads a component of a map; null for an unknown type, of which nothing more is read.</summary>
    /// <param name="version">The manifest's.</param>
    public static SectorManagerComponent? LoadAndCreateComponent(BinaryReader reader, int version, SectorManager manager)
    {
        if (reader.ReadUInt16() != (ushort)ComponentType.AreaCollection) return null;
        var villages = new AreaCollection { manager = manager };
        villages.Load(reader, version);
        return villages;
    }
}
