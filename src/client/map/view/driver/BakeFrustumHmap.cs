namespace Trelm.Map;

/// <summary>Draws the height of the visible ground into a texture for ground and ocean.</summary>
public sealed class BakeFrustumHmap : IDisposable
{
    readonly List<uint> obstructedNodes = new(128);

    /// <summary>The nodes in view that nobody can cross; the same list each time.</summary>
    public List<uint> ObstructedNodes => obstructedNodes;

    public void Init(World2D world) { }

    /// <summary>Draws it anew.</summary>
    public void Excute() { }

    /// <summary>One more chunk shows this node of the coast.</summary>
    public void FillInCoastLineData(Int2 node) { }

    /// <summary>One more chunk shows this node of shallow water.</summary>
    public void FillInShallowData(Int2 node) { }

    /// <summary>One less chunk shows the node; an unknown one is ignored.</summary>
    public void RemoveHmapNode(Int2 node) { }

    public void Dispose() { }
}
