namespace Trelm.Map;

/// <summary>The place of a texture with the colours of the visible ground. Nobody needs one yet, so it draws none.</summary>
public sealed class BakeFrustumDiffuse : IDisposable
{
    public void Init(World2D world) { }
    public void Excute() { }
    public void Dispose() { }
}
