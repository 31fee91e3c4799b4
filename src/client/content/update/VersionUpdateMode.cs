namespace Trelm.Content;

/// <summary>Servers that patches can come from. Disable switches the update off.</summary>
public enum VersionUpdateMode { Disable = 0, CustomServer = 1, LocalhostServer = 2 }
