namespace Trelm.Engine;

/// <summary>The content of a scene file: templates of the objects at its top level.</summary>
public sealed class SceneAsset : EngineObject
{
    public List<GameObject> Roots = [];
}
