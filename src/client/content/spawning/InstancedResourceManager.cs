namespace Trelm.Content;

/// <summary>Names the content folder of the units that are drawn by instancing.</summary>
public sealed class InstancedResourceManager : Component
{
    public const string INSTANCED_DATA_PATH = "Assets/Trelm/HotFixResources/InstancedUnits";
}
