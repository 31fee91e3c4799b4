namespace Trelm.Content;

/// <summary>Where patches come from, if from anywhere.</summary>
public enum VersionUpdateMode { Disable = 0, CustomServer = 1, LocalhostServer = 2 }
