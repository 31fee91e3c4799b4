using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>A program that runs one content update. Tests start it as another process, which they can kill.</summary>
public static class UpdateProcess
{
    /// <summary>Runs the update. After an error, the program also ends normally: the tests check only the files.</summary>
    /// <param name="args">The folder of the installed package, the folder for the player's data, and the address of the server.</param>
    static void Main(string[] args)
    {
        App.DataPath = args[0];
        App.PersistentDataPath = args[1];
        VersionConst.BackdoorRootUrl = args[2];
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        var isDone = false;
        system.FinishEvent += _ => isDone = true;
        system.ErrorEvent += (_, _) => isDone = true;
        system.Init();
        system.Execute();
        while (!isDone)
        {
            GameLoop.Step();
            Thread.Sleep(1);
        }
    }
}
