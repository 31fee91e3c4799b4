namespace Trelm.Battle;

/// <summary>How a building shows a fight. Effects are named by their resource ids.</summary>
[Exposed]
public sealed class BuildingData
{
    public uint id;
    public string normal_attack_eff = "", damage_eff = "", dead_eff = "";

    /// <summary>2 is a village, which never dies.</summary>
    public int type;
}
