using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>The simulator as the scripts use it.</summary>
public sealed class SimulatorTests : ScriptedTest
{
    public SimulatorTests() => Run("sent = {} luaEntityAdminInst = { SimBattleUtil = { RunFunc = function(name) sent[#sent + 1] = name end } } sim = SimMgr.Instance");

    [Theory]
    [InlineData("return table.concat(sim:GetTempOpts(0)) .. table.concat(sim:GetTempOfficersOpts()) .. #sim:GetTempTechOpts()", "无无0")]
    [InlineData("sim:AddNewSim() sim:AddNewOfficer() sim:AddNewTech() sim:AddNewTech() sim:LuaUpdateBuffOps() sim:LuaUpdateBuffOps() sim:DoSimulate() return table.concat(sent, ' ')",
        "UpdateDatas UpdateDatas UpdateTechOpts UpdateBuffData DoSimulate")]
    [InlineData("sim:DoCustomSimulate() sim:DoCustomCampaignSimulate() sim:InitSlotBuffsData() return table.concat(sent, ' ')", "DoCustomSimulate DoCustomCampaignSimulate UpdateSlotEffects")]
    [InlineData("sim:AddNewOfficer() local o = sim.OfficerDatas[1] o.tempId, o.officerId, o.name = 3, '7', 'Ann' return sim:GetTempOfficersOpts()[2]", "03: Ann")]
    [InlineData("sim:AddNewSim() local d = sim.SimDatas[1] d.cardName = 'T' local hidden = #sim:GetTempOpts(0) d.tempId = 7 return hidden .. sim:GetTempOpts(0)[2] .. #sim:GetTempOpts(1)", "1C#07: T1")]
    [InlineData("sim:AddNewSim() local d = sim.SimDatas[1] d.armyName, d.tempId, d.type = 'B', 12, SimData.ESimType.Army return sim:GetTempOpts(1)[2] .. #sim:GetTempOpts(0)", "A#12: B1")]
    [InlineData("sim:AddNewSim() local d = sim.SimDatas[1] sim:AddNewBuff(d) sim:AddToolBuffOpt('7', { 'a', 'b' }) return #d.buffSelects .. #d.buffInputs .. sim.ToolBuffDatas['7'][2]", "11b")]
    [InlineData("sim:AddTechOpt(5, 2) sim:AddTechOpt(5, 2) local n = #sim.TechOpts[5] sim:ClearTechOpts() return n .. sim.TechOpts[0][1] .. tostring(sim.TechOpts[5])", "10nil")]
    [InlineData("sim:AddAllBuffOpt('b', 1, 3) sim:AddAllBuffOpt('b', 2, 4) return table.concat(sim.AllSlotBuffs.b, ' ') .. tostring(pcall(sim.AddAllBuffOpt, sim, nil, 1, 2))", "2 4false")]
    [InlineData("sim:AddNewSim() local d = sim.SimDatas[1] d.tempId, d.cardName = 1, d.slotReplacements[1] d:AddTalent().name = nil return tostring(d.cardName) .. #sim:GetTempOpts(0)", "nil1")]
    // lists are copies: read, changed and written back, also with empty places
    [InlineData("local d = SimData.New() local list = d.slotReplacements list[3] = 'x' d.slotReplacements = list return tostring(d.slotReplacements[1]) .. d.slotReplacements[3] .. tostring(d.slotNames) .. d.cardName", "nilxnil")]
    [InlineData("local places = sim.SimReq.posX1 places[2] = 5 sim.SimReq.posX1 = places return table.concat(sim.SimReq.posX1, ' ')", "9000 5 9000 9000 9000")]
    [InlineData("local d = SimData.New() sim:AddNewBuff(d) d:AddTalent().lv = 4 return #d.buffSelects .. d.talents[1].lv .. tostring(pcall(sim.AddNewBuff, sim, nil)) .. tostring(SimMgr.New)", "14falsenil")]
    public void Scripts_work_with_templates_lists_and_commands(string script, string result) => Assert.Equal(result, Run<string>(script));

    [Fact]
    public void Commands_are_lost_without_scripts_and_while_nothing_runs()
    {
        App.IsPlaying = false;
        try { SimMgr.Instance.DoSimulate(); }
        finally { App.IsPlaying = true; }
        Assert.Equal(0, Run<int>("return #sent"));
        Run("luaEntityAdminInst.SimBattleUtil = nil");
        SimMgr.Instance.DoSimulate();
        Assert.Empty(Errors);
    }
}
