using System.Net;

namespace Trelm.Engine;

/// <summary>The proxy that the system names, but for servers on this machine: it doesn't reach them.</summary>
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
