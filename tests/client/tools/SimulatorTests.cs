using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>
/// Tests the battle simulator from the view of the scripts. The scripts store the commands that they receive in the Lua table "sent".
/// </summary>
public sealed class SimulatorTests : ScriptedTest
{
    public SimulatorTests() => Run("""
        sent = {}
        luaEntityAdminInst = { SimBattleUtil = { RunFunc = function(name) sent[#sent + 1] = name end } }
        sim = SimMgr.Instance
        CARD, ARMY = 0, 1
        """);

    /// <summary>Each script returns a text with everything that is checked.</summary>
    [Theory]
    // Without templates, the selection lists for units and officers contain only the entry "无", which means "none".
    [InlineData("""
        local units, officers = table.concat(sim:GetTempOpts(CARD)), table.concat(sim:GetTempOfficersOpts())
        return units .. ' ' .. officers .. ' ' .. #sim:GetTempTechOpts()
        """, "无 无 0")]
    // Each method sends a command. Those for technologies and effects are sent only once.
    [InlineData("""
        sim:AddNewSim() sim:AddNewOfficer()
        sim:AddNewTech() sim:AddNewTech()
        sim:LuaUpdateBuffOps() sim:LuaUpdateBuffOps()
        sim:DoSimulate()
        return table.concat(sent, ' ')
        """, "UpdateDatas UpdateDatas UpdateTechOpts UpdateBuffData DoSimulate")]
    [InlineData("""
        sim:DoCustomSimulate() sim:DoCustomCampaignSimulate() sim:InitSlotBuffsData()
        return table.concat(sent, ' ')
        """, "DoCustomSimulate DoCustomCampaignSimulate UpdateSlotEffects")]
    // Templates are offered only if they have a name and an id that is not negative, and only in the list for their type. The first entry
    // of each list is always the one for "none".
    [InlineData("""
        sim:AddNewOfficer()
        local officer = sim.OfficerDatas[1]
        officer.tempId, officer.officerId, officer.name = 3, '7', 'Ann'
        return sim:GetTempOfficersOpts()[2]
        """, "03: Ann")]
    [InlineData("""
        sim:AddNewSim()
        local unit = sim.SimDatas[1]
        unit.cardName = 'T'
        local countWithoutId = #sim:GetTempOpts(CARD)
        unit.tempId = 7
        return 'without id ' .. countWithoutId .. ', ' .. sim:GetTempOpts(CARD)[2] .. ', armies ' .. #sim:GetTempOpts(ARMY)
        """, "without id 1, C#07: T, armies 1")]
    // An army gets the letter A instead of C. It is not in the list for cards, which contains only the entry for "none".
    [InlineData("""
        sim:AddNewSim()
        local unit = sim.SimDatas[1]
        unit.armyName, unit.tempId, unit.type = 'B', 12, SimData.ESimType.Army
        return sim:GetTempOpts(ARMY)[2] .. ', cards ' .. #sim:GetTempOpts(CARD)
        """, "A#12: B, cards 1")]
    // Scripts read an empty slot as nil, and can set the names of units and talents to nil. A unit without a name is not offered, so the
    // list for cards contains only the entry for "none".
    [InlineData("""
        sim:AddNewSim()
        local unit = sim.SimDatas[1]
        local emptySlot = unit.slotReplacements[1]
        unit.tempId, unit.cardName = 1, emptySlot
        unit:AddTalent().name = nil
        return tostring(unit.cardName) .. ', cards ' .. #sim:GetTempOpts(CARD)
        """, "nil, cards 1")]
    // Adding an effect ("buff") to a unit adds an empty entry to buffSelects and one to buffInputs. A tool is an item in a slot of a card.
    // AddToolBuffOpt sets the effects that a tool offers.
    [InlineData("""
        sim:AddNewSim()
        local unit = sim.SimDatas[1]
        sim:AddNewBuff(unit)
        sim:AddToolBuffOpt('7', { 'a', 'b' })
        return #unit.buffSelects .. ' ' .. #unit.buffInputs .. ' ' .. sim.ToolBuffDatas['7'][2]
        """, "1 1 b")]
    // A level of a technology is offered only once. Clearing the technologies leaves only the one that stands for "none", with level 0.
    [InlineData("""
        local tech, level, none = 5, 2, 0
        sim:AddTechOpt(tech, level) sim:AddTechOpt(tech, level)
        local levelCount = #sim.TechOpts[tech]
        sim:ClearTechOpts()
        return levelCount .. ' ' .. sim.TechOpts[none][1] .. ' ' .. tostring(sim.TechOpts[tech])
        """, "1 0 nil")]
    // An effect has a lowest and a highest value, and the second call replaces both. An effect without an id is refused.
    [InlineData("""
        sim:AddAllBuffOpt('b', 1, 3) sim:AddAllBuffOpt('b', 2, 4)
        local isNilAccepted = pcall(sim.AddAllBuffOpt, sim, nil, 1, 2)
        return table.concat(sim.AllSlotBuffs.b, ' ') .. ' ' .. tostring(isNilAccepted)
        """, "2 4 false")]
    // Scripts get copies of lists, so they have to assign a changed list again. Lists can have empty places, and names can be nil.
    [InlineData("""
        local unit = SimData.New()
        local list = unit.slotReplacements
        list[3] = 'x'
        unit.slotReplacements = list
        return tostring(unit.slotReplacements[1]) .. ' ' .. unit.slotReplacements[3] .. ' ' .. tostring(unit.slotNames) .. unit.cardName
        """, "nil x nil")]
    // The x coordinates of the five slots are 9000 until a script changes them.
    [InlineData("""
        local positions = sim.SimReq.posX1
        positions[2] = 5
        sim.SimReq.posX1 = positions
        return table.concat(sim.SimReq.posX1, ' ')
        """, "9000 5 9000 9000 9000")]
    // Scripts can create a unit, but not another simulator, and cannot add an effect to nil.
    [InlineData("""
        local unit = SimData.New()
        sim:AddNewBuff(unit)
        unit:AddTalent().lv = 4
        local isNilAccepted = pcall(sim.AddNewBuff, sim, nil)
        return #unit.buffSelects .. ' ' .. unit.talents[1].lv .. ' ' .. tostring(isNilAccepted) .. ' ' .. tostring(SimMgr.New)
        """, "1 4 false nil")]
    public void Scripts_can_use_templates_lists_and_commands(string script, string result) => Assert.Equal(result, Run<string>(script));

    [Fact]
    public void Commands_are_ignored_without_scripts_and_without_a_running_game()
    {
        // The game does not run, so the command is not sent.
        App.IsPlaying = false;
        try { SimMgr.Instance.DoSimulate(); }
        finally { App.IsPlaying = true; }
        // The scripts add each command that they receive to the table "sent".
        Assert.Equal(0, Run<int>("return #sent"));

        // Nothing receives the command, which is no error.
        Run("luaEntityAdminInst.SimBattleUtil = nil");
        SimMgr.Instance.DoSimulate();
        Assert.Empty(Errors);
    }
}
