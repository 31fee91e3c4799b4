using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>
/// Base of tests in which scripts use the client. Creates the services of the game and a Lua state that knows all exposed classes, but does
/// not load the main scene.
/// </summary>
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
