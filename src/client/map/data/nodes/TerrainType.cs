namespace Trelm.Map;

/// <summary>What stands on a node; several together are written as a number.</summary>
// no [Flags]: text dumps of the server's data must show combinations as numbers
public enum TerrainType { None, NoObstructObject = 1, Forest = 2, Hill = 4, Mountain = 8 }
