namespace Trelm.Battle;

/// <summary>Whether a towed gun is folded for the road or unfolded for firing.</summary>
public enum EStretchOrFold
{
    E_None,

    /// <summary>Folded, so that a truck can tow it.</summary>
    E_Close,
    E_Folding,

    /// <summary>Unfolded and ready to fire.</summary>
    E_Open,
    E_Stretching,
}
