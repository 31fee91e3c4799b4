namespace Trelm.Content;

/// <summary>The servers from which patches can be downloaded. Disable switches the update off.</summary>
public enum VersionUpdateMode { Disable = 0, CustomServer = 1, LocalhostServer = 2 }
