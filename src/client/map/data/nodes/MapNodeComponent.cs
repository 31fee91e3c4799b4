namespace Trelm.Map;

/// <summary>Additional data of a node in the map editor.</summary>
public class MapNodeComponent : IContainee, IDisposable
{
    public enum ComponentType : byte { Default, Tag, Foreground, RiverBank, Max = 15 }

    public ComponentType type;

    public virtual bool isValid => false;

    public virtual void Copy(IContainee reference) { }
    public virtual void Save(BinaryWriter bw, int version) => bw.Write((byte)type);

    /// <summary>Reads the component. Its type has already been read.</summary>
    public virtual void Load(BinaryReader br, int version) { }

    public virtual void Refresh(object holder) { }
    public virtual void Dispose() { }

    /// <summary>
    /// Reads a component, starting with its type. Only decorations (<see cref="ComponentType.Foreground"/>) and tags have contents in a
    /// file. For any other type, nothing else is read, and the result is null.
    /// </summary>
    public static MapNodeComponent? LoadAndCreateComponent(BinaryReader br, int version)
    {
        // Before version 2, the type took two bytes.
        var type = (ComponentType)(version >= 2 ? br.ReadByte() : (byte)br.ReadInt16());
        MapNodeComponent? component = type switch
        {
            ComponentType.Foreground => new ForegroundComponent(),
            ComponentType.Tag => new TagComponent(),
            _ => null,
        };
        component?.Load(br, version);
        return component;
    }
}
