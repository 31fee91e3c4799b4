namespace Trelm.Foundation;

/// <summary>Extension methods for scene objects.</summary>
public static class GameObjectExtension
{
    public static T GetOrAddComponent<T>(this GameObject gameObject) where T : Component, new() => gameObject.GetOrAdd<T>();
}
