namespace Trelm.Map;

/// <summary>
/// Tells whether a box is completely, partly or not in view. The values are the same as in
/// <see cref="Foundation.Utilities.TestPlanesResults"/>.
/// </summary>
public enum IntersectResult { Inside, Intersect, Outside }
