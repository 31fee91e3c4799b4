namespace Trelm.Battle;

/// <summary>Effects that a building shows in a fight, by their resource ids.</summary>
[Exposed]
public sealed class BuildingData
{
    public uint id;
    public string normal_attack_eff = "", damage_eff = "", dead_eff = "";

    /// <summary>The type of building. Type 2 is a village, which never dies.</summary>
    public int type;
}
