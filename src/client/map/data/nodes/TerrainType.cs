namespace Trelm.Map;

/// <summary>Terrain of a node. Several values can be combined.</summary>
// Do not add [Flags]: text exports of the server's data have to show combined values as numbers.
public enum TerrainType { None, NoObstructObject = 1, Forest = 2, Hill = 4, Mountain = 8 }
