namespace Trelm.Shell;

/// <summary>Where the picture of a player comes from.</summary>
public enum EHeadIconType
{
    /// <summary>A picture that comes with the game.</summary>
    Default,

    /// <summary>A picture that the player has uploaded.</summary>
    Download,
}
