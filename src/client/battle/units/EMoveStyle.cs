namespace Trelm.Battle;

/// <summary>How a figure follows the force that moves it.</summary>
public enum EMoveStyle
{
    /// <summary>Along the force, turning towards it.</summary>
    E_ForceDir,

    /// <summary>Ahead, turning towards the force.</summary>
    E_Forward,

    /// <summary>Ahead or back, whichever the force is nearer to.</summary>
    E_ForwardOrBack,

    /// <summary>Along the force, without turning.</summary>
    E_ForceDirNoRot,
}
