namespace Trelm.Engine;

/// <summary>A line that starts at a point and has no end. The direction is a unit vector.</summary>
public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    /// <summary>Returns the point of the ray at a distance from its start.</summary>
    public Vector3 At(float distance) => Origin + Direction * distance;
}
