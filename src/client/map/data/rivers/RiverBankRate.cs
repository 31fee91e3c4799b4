namespace Trelm.Map;

/// <summary>A piece of river bank that the map editor can place next, and how likely it is chosen.</summary>
public sealed class RiverBankRate(int rate, RiverBankPrefabTreeNode node, Int2 coord, int dir, int formerIdx)
{
    public int rate = rate;
    public RiverBankPrefabTreeNode node = node;
    public Int2 coord = coord;
    public int dir = dir, formerIdx = formerIdx;
}
