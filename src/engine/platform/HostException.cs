namespace Trelm.Engine;

/// <summary>The machine lacks something that the program cannot do without; the message says in plain words what to do.</summary>
public sealed class HostException(string message) : Exception(message);
