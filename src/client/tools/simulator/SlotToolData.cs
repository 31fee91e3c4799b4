namespace Trelm.Tools;

/// <summary>
/// A tool in one of a card's slots in the battle simulator. It has a list of effects, each with its range and its current value.
/// </summary>
[Exposed]
public sealed class SlotToolData
{
    public string? toolId;
    public List<string> buffNames = [];
    public List<float> toolBuffMins = [], toolBuffMaxs = [], toolBuffCurs = [];

    /// <summary>Removes all effects. The id of the tool stays.</summary>
    public void Clear()
    {
        buffNames.Clear();
        toolBuffMins.Clear();
        toolBuffMaxs.Clear();
        toolBuffCurs.Clear();
    }
}
