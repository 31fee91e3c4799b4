namespace Trelm.Map;

/// <summary>Draws the height of the visible ground. It draws nothing yet.</summary>
public sealed class BakeFrustumHmap
{
    readonly List<uint> obstructedNodes = new(128);

    /// <summary>The nodes in view that nobody can cross; the same list each time.</summary>
    public List<uint> ObstructedNodes => obstructedNodes;
}
