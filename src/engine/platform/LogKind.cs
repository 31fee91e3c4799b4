namespace Trelm.Engine;

/// <summary>How serious an entry in the log is.</summary>
public enum LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 }
