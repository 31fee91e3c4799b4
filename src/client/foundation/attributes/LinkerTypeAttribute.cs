namespace Trelm.Foundation;

/// <summary>Says what kind of asset a soft link names.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkerTypeAttribute(LinkerType linkerType) : Attribute
{
    public LinkerType linkerType { get; } = linkerType;

    public Type GetObjectType() => linkerType switch
    {
        LinkerType.GameObject => typeof(GameObject),
        LinkerType.Texture2D => typeof(Texture2D),
        LinkerType.Material => typeof(Material),
        LinkerType.Shader => typeof(Shader),
        LinkerType.Model => typeof(Mesh),
        LinkerType.Animation => typeof(Animation),
        _ => typeof(EngineObject),
    };
}
