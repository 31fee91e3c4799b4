namespace Trelm.Net;

/// <summary>State of a connection to a server.</summary>
public enum ConnectionState { STOPPED, CONNECTING, CONNECTED }
