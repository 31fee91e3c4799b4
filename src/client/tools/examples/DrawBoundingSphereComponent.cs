namespace Trelm.Tools;

/// <summary>A sphere for a scene editor to draw; the game shows nothing.</summary>
public sealed class DrawBoundingSphereComponent : Component
{
    public Vector3 center;
    public float radius;
}
