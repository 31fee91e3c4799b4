namespace Trelm.Content;

/// <summary>Tells where the instanced units lie.</summary>
public sealed class InstancedResourceManager : Component
{
    public const string INSTANCED_DATA_PATH = "Assets/Trelm/HotFixResources/InstancedUnits";
}
