namespace Trelm.Tools;

/// <summary>Describes a sphere that a scene editor can display. The game does not show it.</summary>
public sealed class DrawBoundingSphereComponent : Component
{
    public Vector3 center;
    public float radius;
}
