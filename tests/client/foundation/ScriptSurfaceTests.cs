using Trelm.Foundation;
using Trelm.Hexagons;

namespace Trelm.Tests.Foundation;

/// <summary>Calls the parts of the foundation that scripts use, in the same way as the scripts do.</summary>
public sealed class ScriptSurfaceTests : RunTest
{
    sealed class Ticker : UpdatableT<Ticker, EnumOnlyUpdate>;

    readonly LuaState lua = new();

    public ScriptSurfaceTests()
    {
        Trelm.ScriptBindings.Register(lua.Classes);
        PerformanceTracker.Create();
    }

    public override void Dispose()
    {
        lua.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("DebugUtil.SetLogLevel(DebugUtil.LogLevel.Error) return DebugUtil.GetLogLevel()", "8")]     // The value of LogLevel.Error.
    [InlineData(
        "DebugUtil.LogI('text') DebugUtil.LogE('text', nil, 'trace') DebugUtil.ReportGameEvent('kind', 'text') return DebugUtil.enableLog",
        "true")]
    [InlineData("DebugUtil.StartPerf() return DebugUtil.StopPerf() < 10000", "true")]
    [InlineData(
        "TimeStampUtil.SetServerTimeStamp(1700000000000) TimeStampUtil.SetTransModelUnixTime('gate', 5) "
            + "return TimeStampUtil.GetTransModeUnixTime('gate')",
        "5")]
    [InlineData(
        "local t = PerformanceTracker.Instance t:Init(nil) t:StartTracker('A', 3, 1, true) "
            + "t:AddTag('x', true) t:RemoveTag('x') t:Deinit() return t.currFPS",
        "30")]      // While nothing is measured, the frame rate counts as 30.
    [InlineData("return TransformUtil.LerpDir(Vector3.New(0, 0, 1), Vector3.New(0, 0, 1), 0.5).z", "1")]
    [InlineData("AndroidHelper.OnBackPressed() return MacroUtil.GMBtnActive()", "false")]
    [InlineData("return panel:GetControl('GameObject', 'eye') == panel:FindGameObject('eye')", "true")]
    [InlineData("ticker:Tick() return ticker.idxInGroup", "0")]
    // A component that is enabled twice is in its group only once.
    [InlineData("ticker:OnDisable() ticker:OnEnable() ticker:OnEnable() return ticker.idxInGroup", "0")]
    public void Scripts_can_call_the_exposed_members_of_the_foundation(string script, string result)
    {
        GameObject panel = new("panel"), eye = new("eye", typeof(Camera));
        eye.Transform.SetParent(panel.Transform);
        lua.Globals.Set("panel", panel.Add<GameBehaviour>());
        lua.Globals.Set("ticker", panel.Add<Ticker>());
        Assert.Equal(result, lua.RunText<string>($"return tostring((function() {script} end)())"));
    }
}
