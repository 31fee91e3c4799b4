namespace Trelm.Tools;

/// <summary>An officer template for the battle simulator, which several battles can use.</summary>
[Exposed]
public sealed class SimOfficerData
{
    public int tempId = -1;
    public string? officerId;
    public string? prevOfficerId = "";
    public int lv = 1, preLv;
    public string? faction, name;
    public string[]? skillNames;
    public int[]? skillLvs;
    public string[]? buffs, opOfficerIds, opOfficerNames, opOfficerLvs;
}
