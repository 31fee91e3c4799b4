namespace Trelm.Battle;

/// <summary>A place on a figure, where it fires or is hit.</summary>
[Exposed]
public sealed class CombatUnitDummyPoint
{
    /// <summary>For figures that lack the point.</summary>
    public static readonly CombatUnitDummyPoint DefaultVal = new();

    public int id, slot;

    /// <summary>Which of the figure's meshes carries it, and on which bone.</summary>
    public int instanceIndex, boneIndex;

    /// <summary>Its place on the bone.</summary>
    public Matrix additionalMatrix = Matrix.Identity;

    /// <summary>How far it strays along each axis; w switches that on.</summary>
    public Vector4 randomOffset;

    public bool IsUseRandomOffset => randomOffset.W > 0.5f;
}
