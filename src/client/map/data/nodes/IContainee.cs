namespace Trelm.Map;

/// <summary>A component in a <see cref="Container"/>, which can save and load itself.</summary>
public interface IContainee
{
    void Copy(IContainee reference);
    void Save(BinaryWriter bw, int version);
    void Load(BinaryReader br, int version);

    /// <summary>Called by <see cref="Container.Refresh"/>. No component does anything here so far.</summary>
    void Refresh(object holder);

    /// <summary>True when the component has contents. Only valid components are saved.</summary>
    bool isValid { get; }
}
