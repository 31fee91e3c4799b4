namespace Trelm.Map;

/// <summary>The railways and highways of a map.</summary>
public sealed class SpecialAreaPaths;
