namespace Trelm.Tools;

/// <summary>A talent of a card in the battle simulator.</summary>
[Exposed]
public sealed class SimTalentData
{
    public string? cardId = "";
    public int reformId = 1, lv, preReformId = -1;
    public string? name = "";
    public string[]? lvOpts;
}
