namespace Trelm.Engine;

/// <summary>The action of a finger in this frame.</summary>
public enum TouchPhase { Began, Moved, Stationary, Ended, Canceled }
