namespace Trelm.Engine;

/// <summary>The kinds of entries in the log.</summary>
public enum LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 }
