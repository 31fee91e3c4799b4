namespace Trelm.Map;

/// <summary>The neighbours of a node, clockwise from the upper right.</summary>
public enum Direction
{
    NorthEast,
    East,
    SouthEast,
    SouthWest,
    West,
    NorthWest,

    /// <summary>How many there are.</summary>
    Types,
}
