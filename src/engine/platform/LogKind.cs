namespace Trelm.Engine;

/// <summary>What kind of entry stands in the engine log.</summary>
public enum LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 }
