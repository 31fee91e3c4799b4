using System.Diagnostics;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Server;

namespace Trelm.Tests;

/// <summary>An installed package and a player's folder in a place of their own, with a content server beside them.</summary>
public class ContentFixture : RunTest
{
    public ContentFixture()
    {
        App.DataPath = In("installed");
        Directory.CreateDirectory(In("served"));
        Install("1.0.0.0");
        Server = ContentServer.Start(In("served"));
        VersionConst.BackdoorRootUrl = Server.Url;
        Served = new ServedContent(In("served"));
    }

    public ContentServer Server { get; }
    public ServedContent Served { get; }

    public string In(string path) => Path.Combine(Folder, path);

    /// <summary>Puts the texts of a package of this version in place, as a new installation does.</summary>
    public void Install(string version, string channel = "Backdoor")
    {
        Directory.CreateDirectory(GameConst.GameResourceRootDir);
        File.WriteAllText(GameConst.GameResourceRootDir + "/LastBuildVersion.txt", version);
        File.WriteAllText(GameConst.GameResourceRootDir + "/AppConfig.json", $$"""{"BackdoorMode":"{{channel}}"}""");
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        VersionConst.Forget();
    }

    /// <summary>Makes a folder of small files, each holding the text and its own name.</summary>
    public string Files(string text, params IEnumerable<string> names)
    {
        var folder = In(Guid.NewGuid().ToString());
        foreach (var name in names)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
            File.WriteAllText(Path.Combine(folder, name), $"{text} {name}");
        }
        return folder;
    }

    /// <summary>Another window, which ends once it has updated the content.</summary>
    public Process StartUpdate()
    {
        ProcessStartInfo update = new("dotnet", [typeof(UpdateProcess).Assembly.Location, App.DataPath, App.PersistentDataPath, Server.Url]);
        // who is killed leaves the pipes for debuggers behind
        update.Environment["DOTNET_EnableDiagnostics"] = "0";
        return Process.Start(update)!;
    }

    public static string Patched(string name) =>
        File.Exists($"{VersionConst.PatchResourceRoot}/{name}") ? File.ReadAllText($"{VersionConst.PatchResourceRoot}/{name}") : "";

    /// <summary>Runs frames until the condition holds; requests need real time.</summary>
    public static void RunUntil(Func<bool> done) => WaitFor(done, static () => GameLoop.Step());

    public override void Dispose()
    {
        Server.Dispose();
        base.Dispose();
        GC.SuppressFinalize(this);
    }
}
