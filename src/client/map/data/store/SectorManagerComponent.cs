namespace Trelm.Map;

/// <summary>An additional part of a map's manifest. So far the villages with their roads are the only kind.</summary>
/// <remarks>
/// The length of a component is not stored in the file. After a component of an unknown type, the rest of the manifest therefore cannot be
/// read.
/// </remarks>
public class SectorManagerComponent : IContainee, IDisposable
{
    public enum ComponentType : byte { Default, AreaCollection = 3, Max = 15 }

    public ComponentType type;

    /// <summary>The sector manager of the map that this component belongs to.</summary>
    public SectorManager? manager;

    public virtual bool isValid => false;

    public virtual void Copy(IContainee reference) { }

    /// <summary>Writes the component, starting with its type.</summary>
    public virtual void Save(BinaryWriter writer, int version) => writer.Write((ushort)type);

    /// <summary>Reads the component. Its type has already been read.</summary>
    /// <param name="version">Format version of the manifest.</param>
    public virtual void Load(BinaryReader reader, int version) { }

    public virtual void Refresh(object holder) { }
    public virtual void Dispose() { }

    /// <summary>Reads a component, starting with its type. Returns null for an unknown type, of which nothing else is read.</summary>
    /// <param name="version">Format version of the manifest.</param>
    public static SectorManagerComponent? LoadAndCreateComponent(BinaryReader reader, int version, SectorManager manager)
    {
        if (reader.ReadUInt16() != (ushort)ComponentType.AreaCollection) return null;
        var villages = new AreaCollection { manager = manager };
        villages.Load(reader, version);
        return villages;
    }
}
