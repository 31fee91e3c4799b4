namespace Trelm.Shell;

/// <summary>A message from the chat library: its type and its unchanged JSON text.</summary>
readonly record struct chatCallBackData(uint type, string? json);
