namespace Trelm.Battle;

/// <summary>Whether a towed gun is folded for the road or unfolded for firing.</summary>
public enum EStretchOrFold
{
    E_None,

    /// <summary>Folded, so that a truck can tow it.</summary>
    E_Close,

    /// <summary>Being folded. The gun is not ready to fire any more.</summary>
    E_Folding,

    /// <summary>Unfolded and ready to fire.</summary>
    E_Open,

    /// <summary>Being unfolded.</summary>
    E_Stretching,
}
