namespace Trelm.Foundation;

/// <summary>What the game adds to scene objects.</summary>
public static class GameObjectExtension
{
    public static T GetOrAddComponent<T>(this GameObject gameObject) where T : Component, new() => gameObject.GetOrAdd<T>();
}
