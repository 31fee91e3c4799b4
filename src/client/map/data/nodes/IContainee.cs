namespace Trelm.Map;

/// <summary>Something that a <see cref="Container"/> holds, and that reads and writes itself.</summary>
public interface IContainee
{
    void Copy(IContainee reference);
    void Save(BinaryWriter bw, int version);
    void Load(BinaryReader br, int version);
    void Refresh(object holder);

    /// <summary>Only what is valid is written.</summary>
    bool isValid { get; }
}
