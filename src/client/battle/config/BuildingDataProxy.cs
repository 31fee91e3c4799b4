namespace Trelm.Battle;

/// <summary>A row in the configuration table of buildings. The client itself does not use these values.</summary>
public sealed class BuildingDataProxy
{
    public uint id;
    public string name = "", description = "", type = "", icon = "";

    /// <summary>Resources for building, upgrading and recovery: their types, and the amount of each type in the same order.</summary>
    public List<int> costTypes = [], costValues = [], upgradeTypes = [], upgradeValues = [], recoveryTypes = [], recoveryValues = [];

    /// <summary>Times in seconds.</summary>
    public float buildTime, upgradeTime, deadDelay, hideDelay;

    public List<int> buildFlags = [], buffs = [];
    public int troopLevel;

    /// <summary>Paths of the building's models: the normal one, and those for places with oil, metal and gold.</summary>
    public string normalPath = "", oilPath = "", metalPath = "", goldPath = "";

    /// <summary>Path of the model for the part that can be attacked.</summary>
    public string attackablePath = "";

    public string damageEffect = "", deadEffect = "", trailEffect = "", hitEffect = "";

    /// <summary>Ids of the points where shots hit the building.</summary>
    public List<int> hurtDummyPoints = [];
}
