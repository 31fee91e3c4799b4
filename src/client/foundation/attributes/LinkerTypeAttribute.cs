namespace Trelm.Foundation;

/// <summary>Defines which kind of asset a soft link refers to. A soft link is a field that stores the path of an asset.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkerTypeAttribute(LinkerType linkerType) : Attribute
{
    public LinkerType linkerType { get; } = linkerType;

    /// <summary>Returns the engine's class for this kind of asset.</summary>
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
