namespace Trelm.Map;

/// <summary>How a box lies to the view; numbered like the tests against a camera's planes.</summary>
public enum IntersectResult { Inside, Intersect, Outside }
