namespace Trelm.Net;

/// <summary>Where a connection stands between two resets.</summary>
public enum ConnectionState { STOPPED, CONNECTING, CONNECTED }
