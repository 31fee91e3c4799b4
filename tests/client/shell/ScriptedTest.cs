using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Base of tests in which scripts use the client: the game's services and a Lua state with all that is exposed, without the main scene.</summary>
public abstract class ScriptedTest : RunTest
{
    protected readonly EntityAdmin admin = new();

    protected ScriptedTest()
    {
        EntityAdminUtil.Running = admin;
        admin.Init();
        admin.luaMgr.Open();
    }

    protected void Run(string script) => admin.luaMgr.luaState!.RunText(script);
    protected T Run<T>(string script) => admin.luaMgr.luaState!.RunText<T>(script);
}
