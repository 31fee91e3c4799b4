namespace Trelm.Tools;

/// <summary>An asset that stores the templates of the battle simulator: units, officers and technologies.</summary>
[Exposed]
public sealed class SimDatas : EngineObject
{
    public List<SimData> data = [];
    public List<SimOfficerData> officers = [];
    public List<SimTechData> techs = [];
}
