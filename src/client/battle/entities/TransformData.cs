namespace Trelm.Battle;

/// <summary>A place in the world with its turn and size.</summary>
public record struct TransformData(Vector3 position, Quaternion rotation, Vector3 scale);
