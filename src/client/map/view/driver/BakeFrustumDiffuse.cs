namespace Trelm.Map;

/// <summary>
/// Placeholder for drawing the colours of the visible ground into a texture. Nothing needs this texture yet, so the methods are empty.
/// </summary>
public sealed class BakeFrustumDiffuse : IDisposable
{
    public void Init(World2D world) { }
    public void Excute() { }
    public void Dispose() { }
}
