namespace Trelm.Battle;

/// <summary>A position in the world, with rotation and scale.</summary>
public record struct TransformData(Vector3 position, Quaternion rotation, Vector3 scale);
