using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>One content update in a process of its own, which a test may kill.</summary>
public static class UpdateProcess
{
    static void Main(string[] args)
    {
        (App.DataPath, App.PersistentDataPath, VersionConst.BackdoorRootUrl) = (args[0], args[1], args[2]);
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        var done = false;
        system.FinishEvent += _ => done = true;
        system.ErrorEvent += (_, _) => done = true;
        system.Init();
        system.Execute();
        for (; !done; Thread.Sleep(1)) GameLoop.Step();
    }
}
