namespace Trelm.Tools;

/// <summary>What a tool in a card's slot changes in the battle simulator: each effect with its range and its value.</summary>
[Exposed]
public sealed class SlotToolData
{
    public string? toolId;
    public List<string> buffNames = [];
    public List<float> toolBuffMins = [], toolBuffMaxs = [], toolBuffCurs = [];

    /// <summary>The tool stays.</summary>
    public void Clear()
    {
        buffNames.Clear();
        toolBuffMins.Clear();
        toolBuffMaxs.Clear();
        toolBuffCurs.Clear();
    }
}
