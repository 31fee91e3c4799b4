namespace Trelm.Map;

/// <summary>Node of a search tree that finds pieces of river bank by the directions in which the bank continues.</summary>
public sealed class RiverBankPrefabTreeNode
{
    public readonly RiverBankPrefabTreeNode?[] child = new RiverBankPrefabTreeNode?[6];
    public readonly List<RiverBank> banks = [];
}
