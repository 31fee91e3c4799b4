namespace Trelm.Shell;

public enum EHeadIconType
{
    /// <summary>A picture of the game.</summary>
    Default,
    Download,
}
