using Trelm.Foundation;
using Trelm.Sample.Build;
using Trelm.Sample.Server;
using Trelm.Sample.Server.Game;

namespace Trelm.Benchmarks;

/// <summary>The sample as ./play prepares it: the installed content and both servers.</summary>
sealed class SampleGame : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("trelm-").FullName;
    readonly GameServer game = GameServer.Start();
    readonly ContentServer content;

    public SampleGame()
    {
        GameLayers.Define();
        new ContentBuilder(Sample, folder).Build();
        content = ContentServer.Start(folder + "/served");
        content.GamePort = game.Port;
        File.WriteAllText(Installed + "/Trelm/Resources/BackdoorRootUrl.txt", content.Url);
    }

    public string Installed => folder + "/app";

    /// <summary>The folder of a player who has never played before.</summary>
    public string NewPlayer() => Directory.CreateDirectory($"{folder}/{Guid.NewGuid()}").FullName;

    public void Dispose()
    {
        content.Dispose();
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    public static string Sample
    {
        get
        {
            var root = AppContext.BaseDirectory;
            while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
            return root + "/sample";
        }
    }
}
