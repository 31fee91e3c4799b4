namespace Trelm.Engine;

/// <summary>A scene as content: templates of the objects at its top.</summary>
public sealed class SceneAsset : EngineObject
{
    public List<GameObject> Roots = [];
}
