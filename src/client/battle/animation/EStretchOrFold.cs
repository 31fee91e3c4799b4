namespace Trelm.Battle;

/// <summary>How far a towed gun is folded.</summary>
public enum EStretchOrFold
{
    E_None,

    /// <summary>Folded, to be towed.</summary>
    E_Close,
    E_Folding,

    /// <summary>Ready to fire.</summary>
    E_Open,
    E_Stretching,
}
