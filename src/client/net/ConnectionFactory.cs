namespace Trelm.Net;

/// <summary>Creates connections to servers.</summary>
public static class ConnectionFactory
{
    public static T CreateConnection<T>() where T : IConnection, new() => new();
}
