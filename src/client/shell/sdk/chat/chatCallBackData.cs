namespace Trelm.Shell;

/// <summary>Something that the chat library has told, as it came.</summary>
readonly record struct chatCallBackData(uint type, string? json);
