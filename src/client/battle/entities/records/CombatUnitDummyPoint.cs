namespace Trelm.Battle;

/// <summary>A point on a figure or building, such as a muzzle or a place where shots hit.</summary>
[Exposed]
public sealed class CombatUnitDummyPoint
{
    /// <summary>An empty record, for figures that do not have the point.</summary>
    public static readonly CombatUnitDummyPoint DefaultVal = new();

    public int id, slot;

    /// <summary>Index of the figure's mesh to which the point belongs.</summary>
    public int instanceIndex;

    /// <summary>Index of the bone that moves the point.</summary>
    public int boneIndex;

    /// <summary>Position and rotation relative to the bone.</summary>
    public Matrix additionalMatrix = Matrix.Identity;

    /// <summary>The largest random offset along each axis. The fourth value, w, switches the offset on (1) or off (0).</summary>
    public Vector4 randomOffset;

    public bool IsUseRandomOffset => randomOffset.W > 0.5f;
}
