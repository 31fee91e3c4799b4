namespace Trelm.Map;

/// <summary>What a path that is seen from afar is; its number names the material.</summary>
public enum SpecialPathType { Default, Railway, Highway }
