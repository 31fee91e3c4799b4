namespace Trelm.Shell;

public enum EHeadIconType
{
    /// <summary>A picture that belongs to the game.</summary>
    Default,
    Download,
}
