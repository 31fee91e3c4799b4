namespace Trelm.Map;

/// <summary>Directions from a node to its neighbours, clockwise from the upper right.</summary>
public enum Direction
{
    NorthEast,
    East,
    SouthEast,
    SouthWest,
    West,
    NorthWest,

    /// <summary>Number of directions.</summary>
    Types,
}
