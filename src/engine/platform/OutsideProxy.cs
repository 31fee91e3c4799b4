using System.Net;

namespace Trelm.Engine;

/// <summary>
/// The proxy from the system settings. Servers on this machine are reached without it, because the proxy cannot reach them.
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
