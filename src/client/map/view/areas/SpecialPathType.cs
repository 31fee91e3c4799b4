namespace Trelm.Map;

/// <summary>Type of a path on the thumbnail of the map. The value is the index of the path's material.</summary>
public enum SpecialPathType { Default, Railway, Highway }
