namespace Trelm.Engine;

/// <summary>What a camera clears before it draws.</summary>
public enum ClearMode { ColorAndDepth, Depth, Nothing }
