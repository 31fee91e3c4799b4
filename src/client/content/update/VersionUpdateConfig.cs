namespace Trelm.Content;

/// <summary>The running choice of the patch source.</summary>
public static class VersionUpdateConfig
{
    public static VersionUpdateMode Mode { get; set; } = VersionUpdateMode.CustomServer;
}
