namespace Trelm.Battle;

/// <summary>A whole row of the table of buildings.</summary>
public sealed class BuildingDataProxy
{
    public uint id;
    public string name = "", description = "", type = "", icon = "";

    /// <summary>Kinds of resources, and how much of each.</summary>
    public List<int> costTypes = [], costValues = [], upgradeTypes = [], upgradeValues = [], recoveryTypes = [], recoveryValues = [];

    /// <summary>In seconds.</summary>
    public float buildTime, upgradeTime, deadDelay, hideDelay;

    public List<int> buildFlags = [], buffs = [];
    public int troopLevel;

    /// <summary>Paths of its models: as it stands, and on oil, metal and gold.</summary>
    public string normalPath = "", oilPath = "", metalPath = "", goldPath = "";

    /// <summary>Path of the part that can be attacked.</summary>
    public string attackablePath = "";

    public string damageEffect = "", deadEffect = "", trailEffect = "", hitEffect = "";

    /// <summary>Ids of the points where it is hit.</summary>
    public List<int> hurtDummyPoints = [];
}
