namespace Trelm.UI;

/// <summary>Finds the proxy that serves an element: one for each class.</summary>
public sealed class RichElementProxyManager
{
    readonly Dictionary<Type, RichElementProxy> m_richElementProxies = [];

    public RichElementProxy GetOrCreateProxy(RichElement element)
    {
        var type = element.GetType();
        return m_richElementProxies.TryGetValue(type, out var proxy) ? proxy : m_richElementProxies[type] = element.CreateElementProxy();
    }

    /// <summary>The first one registered stays.</summary>
    public void RegisterProxy(Type type, RichElementProxy proxy) => m_richElementProxies.TryAdd(type, proxy);

    public void UnregsiterProxy(Type type) => m_richElementProxies.Remove(type);
    public void ClearProxies() => m_richElementProxies.Clear();
}
