namespace Trelm.MapGen;

/// <summary>A circle with custom data.</summary>
public sealed class CircleProxyT<T> : CircleProxy
{
    public T? customData;
}
