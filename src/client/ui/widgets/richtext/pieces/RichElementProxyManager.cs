namespace Trelm.UI;

/// <summary>Holds one proxy for each class of rich text elements.</summary>
public sealed class RichElementProxyManager
{
    readonly Dictionary<Type, RichElementProxy> m_richElementProxies = [];

    public RichElementProxy GetOrCreateProxy(RichElement element)
    {
        var type = element.GetType();
        return m_richElementProxies.TryGetValue(type, out var proxy) ? proxy : m_richElementProxies[type] = element.CreateElementProxy();
    }

    /// <summary>Adds a proxy for a class of elements. Does nothing when the class already has one.</summary>
    public void RegisterProxy(Type type, RichElementProxy proxy) => m_richElementProxies.TryAdd(type, proxy);

    public void UnregsiterProxy(Type type) => m_richElementProxies.Remove(type);
    public void ClearProxies() => m_richElementProxies.Clear();
}
