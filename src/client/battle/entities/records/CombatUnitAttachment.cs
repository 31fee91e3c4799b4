namespace Trelm.Battle;

/// <summary>A small mesh that is attached to a figure.</summary>
[Exposed]
public sealed class CombatUnitAttachment
{
    public int id;

    /// <summary>Index of the figure's mesh to which the attachment belongs.</summary>
    public int instanceIndex;

    /// <summary>Index of the bone that moves the attachment.</summary>
    public int boneIndex;

    /// <summary>Index of the small mesh among those that belong to the figure's mesh.</summary>
    public int attachmentIndex;

    /// <summary>Position and rotation relative to the bone.</summary>
    public Matrix additionalMatrix = Matrix.Identity;
}
