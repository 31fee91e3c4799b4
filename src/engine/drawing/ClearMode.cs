namespace Trelm.Engine;

/// <summary>Which parts of the target a camera clears before it draws.</summary>
public enum ClearMode { ColorAndDepth, Depth, Nothing }
