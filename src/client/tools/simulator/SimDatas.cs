namespace Trelm.Tools;

/// <summary>An asset that keeps templates of the battle simulator.</summary>
[Exposed]
public sealed class SimDatas : EngineObject
{
    public List<SimData> data = [];
    public List<SimOfficerData> officers = [];
    public List<SimTechData> techs = [];
}
