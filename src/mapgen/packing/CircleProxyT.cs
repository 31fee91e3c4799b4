namespace Trelm.MapGen;

/// <summary>A circle that carries something along.</summary>
public sealed class CircleProxyT<T> : CircleProxy
{
    public T? customData;
}
