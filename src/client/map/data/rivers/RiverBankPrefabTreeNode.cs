namespace Trelm.Map;

/// <summary>Finds pieces of river bank by the directions in which they go on.</summary>
public sealed class RiverBankPrefabTreeNode
{
    public readonly RiverBankPrefabTreeNode?[] child = new RiverBankPrefabTreeNode?[6];
    public readonly List<RiverBank> banks = [];
}
