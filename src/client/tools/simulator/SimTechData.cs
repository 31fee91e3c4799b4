namespace Trelm.Tools;

/// <summary>A set of technologies and their levels for the battle simulator.</summary>
[Exposed]
public sealed class SimTechData
{
    public int tempId = -1;
    public string? name, subName;
    public List<int> techIds = [], techLvs = [];
}
