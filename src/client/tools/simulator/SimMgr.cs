using Trelm.Scripts;

namespace Trelm.Tools;

/// <summary>
/// The battle simulator, a tool to balance units. This class stores the templates, the request and the results, while the scripts simulate
/// the battles. The data is kept when the scripts are restarted.
/// </summary>
[Exposed]
public sealed class SimMgr
{
    /// <summary>First entry of the selection lists. It means "none".</summary>
    const string None = "无";

    /// <summary>The technology that can always be selected. It stands for "none".</summary>
    const int _defaultTechId = 0, _defaultTechLv = 0;

    static SimMgr? instance;

    /// <summary>True when the scripts have already been asked for the technologies, which is done only once.</summary>
    bool _techUpdateFlag;

    /// <summary>True when the scripts have already been asked for the effects ("buffs") of units, which is done only once.</summary>
    bool _buffUpdateFlag;

    public GameObject? simItemPrefab;

    static SimMgr() => App.RunEnded += static () => instance = null;

    SimMgr() { }

    public static SimMgr Instance => instance ??= new();

    public List<SimData> SimDatas { get; set; } = [];
    public List<SimOfficerData> OfficerDatas { get; set; } = [];
    public List<SimTechData> TechDatas { get; set; } = [];
    public SimReq SimReq { get; } = new();
    public SimRes SimRes { get; } = new();
    public SimRes2 SimRes2 { get; } = new();

    /// <summary>The levels that can be selected for each technology, by the technology's id.</summary>
    public Dictionary<int, List<int>> TechOpts { get; set; } = [];

    /// <summary>
    /// The ids of the effects ("buffs") of each tool, by the tool's id. A tool is an item that a card carries in one of its slots.
    /// </summary>
    public Dictionary<string, string[]> ToolBuffDatas { get; set; } = [];

    /// <summary>The lowest and the highest value of each effect, by the effect's id.</summary>
    public Dictionary<string, List<float>> AllSlotBuffs { get; set; } = [];

    /// <summary>The name of each effect, by the effect's id.</summary>
    public Dictionary<string, string> BuffDatas { get; set; } = [];

    // Each of the following methods sends a command to the scripts, which do the work.

    public void DoSimulate() => Send("DoSimulate");
    public void DoSimulate2() => Send("DoSimulate2");
    public void DoCustomSimulate() => Send("DoCustomSimulate");
    public void DoCustomCampaignSimulate() => Send("DoCustomCampaignSimulate");
    public void LuaUpdateSimDatas() => Send("UpdateDatas");
    public void InitSlotBuffsData() => Send("UpdateSlotEffects");

    /// <summary>Asks the scripts for the available technologies. Only the first call does this, because they never change.</summary>
    public void LuaUpdateTechOps() => SendOnce("UpdateTechOpts", ref _techUpdateFlag);

    /// <summary>Asks the scripts for the available effects. Only the first call does this, because they never change.</summary>
    public void LuaUpdateBuffOps() => SendOnce("UpdateBuffData", ref _buffUpdateFlag);

    /// <summary>Does nothing, because <see cref="LuaUpdateSimDatas"/> also updates the officers.</summary>
    public void LuaUpdateOfficerDatas() { }

    public void AddNewSim()
    {
        SimDatas.Add(new());
        LuaUpdateSimDatas();
    }

    public void AddNewOfficer()
    {
        OfficerDatas.Add(new());
        LuaUpdateSimDatas();
    }

    public void AddNewTech()
    {
        TechDatas.Add(new());
        LuaUpdateTechOps();
    }

    public void AddNewAttackTech() => SimReq.attackTechSelectTempIds.Add(0);
    public void AddNewDefendTech() => SimReq.defendTechSelectTempIds.Add(0);

    public void AddNewBuff(SimData sd)
    {
        sd.buffSelects.Add("");
        sd.buffInputs.Add("");
    }

    /// <summary>Adds a level that can be selected for a technology.</summary>
    public void AddTechOpt(int id, int lv)
    {
        if (!TechOpts.TryGetValue(id, out var levels))
        {
            levels = [];
            TechOpts.Add(id, levels);
        }
        if (!levels.Contains(lv)) levels.Add(lv);
    }

    public void ClearTechOpts()
    {
        TechOpts.Clear();
        AddTechOpt(_defaultTechId, _defaultTechLv);
    }

    /// <summary>Adds an effect ("buff") of units with its lowest and its highest value. They replace earlier values.</summary>
    public void AddAllBuffOpt(string buffId, float min, float max)
    {
        if (!AllSlotBuffs.TryGetValue(buffId, out var range))
        {
            range = [];
            AllSlotBuffs.Add(buffId, range);
        }
        range.Clear();
        range.AddRange(min, max);
    }

    public void ClearSlotBuffOpts() => AllSlotBuffs.Clear();
    public void AddToolBuffOpt(string toolId, string[] buffs) => ToolBuffDatas[toolId] = buffs;
    public void ClearToolBuffDatas() => ToolBuffDatas.Clear();
    public void AddBuffOpt(string id, string name) => BuffDatas[id] = name;
    public void ClearBuffOpts() => BuffDatas.Clear();

    /// <summary>Returns the entries of the list from which a unit template is selected.</summary>
    /// <param name="tempType">A <see cref="SimData.ESimType"/> as a number.</param>
    public string[] GetTempOpts(int tempType)
    {
        // A new template has a negative id until the scripts give it a number, and cannot be selected before.
        var units = SimDatas.Where(unit => unit.tempId >= 0 && (int)unit.type == tempType);
        // A unit without a name has no label, and is left out.
        return [None, .. units.Select(LabelOf).OfType<string>()];

        static string? LabelOf(SimData unit) => unit.type switch
        {
            SimData.ESimType.Card when !string.IsNullOrEmpty(unit.cardName) => $"C#{unit.tempId:00}: {unit.cardName}",
            SimData.ESimType.Army when !string.IsNullOrEmpty(unit.armyName) => $"A#{unit.tempId:00}: {unit.armyName}",
            _ => null,
        };
    }

    /// <summary>Returns the entries of the list from which an officer template is selected.</summary>
    public string[] GetTempOfficersOpts()
    {
        // A new template has a negative id until the scripts give it a number, and cannot be selected before.
        var officers = OfficerDatas.Where(static officer => officer.tempId >= 0 && !string.IsNullOrEmpty(officer.officerId));
        return [None, .. officers.Select(static officer => $"{officer.tempId:00}: {officer.name}")];
    }

    /// <summary>Returns the entries of the list from which a set of technologies is selected.</summary>
    public string[] GetTempTechOpts()
    {
        var techs = TechDatas.Where(static tech => tech.techIds.Count > 0 && tech.techLvs.Count > 0);
        return [.. techs.Select(static tech => $"{tech.tempId}: {tech.name}")];
    }

    /// <summary>Sends a command to the scripts. Without a running game, it is only logged that the game does not run.</summary>
    static void Send(string command)
    {
        if (App.IsPlaying) LuaFunctionCallUtil.Call(LuaMgr.Running?.SimRunFunc, command);
        else Log.Info("游戏未运行");
    }

    /// <summary>Sends a command to the scripts unless it was sent before. It counts as sent even if no script receives it.</summary>
    static void SendOnce(string command, ref bool isSent)
    {
        if (isSent || !App.IsPlaying) return;
        Send(command);
        isSent = true;
    }
}
