namespace Trelm.Engine;

/// <summary>
/// Thrown when the machine lacks something that the program needs, such as a display. The message tells the user what to do.
/// </summary>
public sealed class HostException(string message) : Exception(message);
