namespace Trelm.Content;

/// <summary>Stores which server patches currently come from.</summary>
public static class VersionUpdateConfig
{
    public static VersionUpdateMode Mode { get; set; } = VersionUpdateMode.CustomServer;
}
