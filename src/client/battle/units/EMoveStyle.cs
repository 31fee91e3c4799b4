namespace Trelm.Battle;

/// <summary>How a figure moves and turns when a steering force acts on it.</summary>
public enum EMoveStyle
{
    /// <summary>The figure moves along the force and turns towards it.</summary>
    E_ForceDir,

    /// <summary>The figure moves straight ahead while it turns towards the force.</summary>
    E_Forward,

    /// <summary>The figure moves straight ahead or straight back, whichever is closer to the direction of the force.</summary>
    E_ForwardOrBack,

    /// <summary>The figure moves along the force without turning.</summary>
    E_ForceDirNoRot,
}
