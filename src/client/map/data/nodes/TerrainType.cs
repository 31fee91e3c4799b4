namespace Trelm.Map;

/// <summary>Terrain of a node. Several values can be combined.</summary>
// Do not add [Flags]: text exports of the server's data have to show combined values as numbers.
public enum TerrainType
{
    None,

    /// <summary>Not a terrain, but a mark in the data of a node. The client keeps this mark without using it.</summary>
    NoObstructObject = 1,
    Forest = 2,
    Hill = 4,
    Mountain = 8,
}
