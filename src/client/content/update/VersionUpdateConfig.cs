namespace Trelm.Content;

/// <summary>Stores which server the patches come from at the moment.</summary>
public static class VersionUpdateConfig
{
    public static VersionUpdateMode Mode { get; set; } = VersionUpdateMode.CustomServer;
}
