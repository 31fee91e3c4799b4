using System.Net;

namespace Trelm.Engine;

/// <summary>
/// The proxy from the system settings, except for servers on this machine. These are reached directly, because a proxy could not reach
/// them.
/// </summary>
public sealed class OutsideProxy : IWebProxy
{
    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);
}
