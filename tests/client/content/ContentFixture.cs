using System.Diagnostics;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Server;

namespace Trelm.Tests;

/// <summary>
/// Base of tests that update the content. Each test has its own installed package, its own data folder, and a local content server.
/// </summary>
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

    /// <summary>The files that the content server provides.</summary>
    public ServedContent Served { get; }

    /// <summary>Returns the path of a file or folder inside the folder of this test.</summary>
    public string In(string path) => Path.Combine(Folder, path);

    /// <summary>Installs a package with this version and build channel, by writing its configuration files.</summary>
    public void Install(string version, string channel = "Backdoor")
    {
        Directory.CreateDirectory(GameConst.GameResourceRootDir);
        File.WriteAllText(GameConst.GameResourceRootDir + "/LastBuildVersion.txt", version);
        File.WriteAllText(GameConst.GameResourceRootDir + "/AppConfig.json", $$"""{"BackdoorMode":"{{channel}}"}""");
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        VersionConst.Forget();
    }

    /// <summary>Creates a folder with small text files, and returns its path. Each file contains the given text and its own name.</summary>
    public string CreateFiles(string text, params IEnumerable<string> names)
    {
        var folder = In(Guid.NewGuid().ToString());
        foreach (var name in names)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
            File.WriteAllText(Path.Combine(folder, name), $"{text} {name}");
        }
        return folder;
    }

    /// <summary>Starts another process that updates the same content. It ends when the update is finished.</summary>
    public Process StartUpdate()
    {
        var program = typeof(UpdateProcess).Assembly.Location;
        string[] arguments = [program, App.DataPath, App.PersistentDataPath, Server.Url];
        ProcessStartInfo update = new("dotnet", arguments);
        // Switch debugging off. Otherwise, a killed process leaves files for the connection to debuggers behind.
        update.Environment["DOTNET_EnableDiagnostics"] = "0";
        return Process.Start(update)!;
    }

    /// <summary>Returns the text of an unpacked file, or an empty text if the file does not exist.</summary>
    public static string ReadPatchedFile(string name) =>
        File.Exists($"{VersionConst.PatchResourceRoot}/{name}") ? File.ReadAllText($"{VersionConst.PatchResourceRoot}/{name}") : "";

    /// <summary>Runs frames until the condition is true. Their number varies, because requests to the server take real time.</summary>
    public static void RunUntil(Func<bool> done) => WaitFor(done, static () => GameLoop.Step());

    public override void Dispose()
    {
        Server.Dispose();
        base.Dispose();
        GC.SuppressFinalize(this);
    }
}
