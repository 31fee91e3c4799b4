namespace Trelm.Net;

/// <summary>Makes the connections to the servers.</summary>
public static class ConnectionFactory
{
    public static T CreateConnection<T>() where T : IConnection, new() => new();
}
