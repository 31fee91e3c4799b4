namespace Trelm.Battle;

/// <summary>A small mesh that hangs on a figure.</summary>
[Exposed]
public sealed class CombatUnitAttachment
{
    public int id;

    /// <summary>Which of the figure's meshes carries it, and on which bone.</summary>
    public int instanceIndex, boneIndex;

    /// <summary>Which of that mesh's attachments it is.</summary>
    public int attachmentIndex;

    /// <summary>Its place on the bone.</summary>
    public Matrix additionalMatrix = Matrix.Identity;
}
