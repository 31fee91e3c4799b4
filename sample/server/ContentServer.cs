using System.Collections.Concurrent;
using System.Net;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Sample.Server;

/// <summary>
/// Serves the files of a folder to clients on this machine. To test the clients, <see cref="Faults"/> can make some requests fail.
/// </summary>
/// <remarks>
/// In the folder's text files (.json and .txt), "{server}" stands for the address of this server, and "{game}" for that of the game server.
/// </remarks>
public sealed class ContentServer : IDisposable
{
    public const int UsualPort = 8080;

    readonly WebApplication application;
    readonly PhysicalFileProvider files;
    readonly Schedules schedules = new();
    readonly ChatRoom chat = new();
    readonly ConcurrentQueue<string> requests = new();

    /// <summary>Prepares the web server, which only accepts connections from this machine.</summary>
    ContentServer(string folder, int port)
    {
        files = new PhysicalFileProvider(Path.GetFullPath(folder));
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        // Stop at once. Otherwise a chat request that waits for new messages would delay the shutdown.
        builder.Services.Configure<HostOptions>(static host => host.ShutdownTimeout = TimeSpan.Zero);
        builder.WebHost.ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, port));
        application = builder.Build();
        application.Run(Answer);
    }

    /// <summary>Address of the server, without a slash at the end.</summary>
    public string Url { get; private set; } = "";

    public Faults Faults { get; } = new();

    /// <summary>
    /// Port of the game server, which the remote configuration tells the clients. With 0 they get the port that stands in the configuration
    /// file.
    /// </summary>
    public int GamePort { get; set; }

    /// <summary>
    /// All requests since the last call of <see cref="Forget"/>: method, path, and the requested byte range if there was one.
    /// </summary>
    public IReadOnlyCollection<string> Requests => requests;

    /// <summary>Clears the list of <see cref="Requests"/>.</summary>
    public void Forget() => requests.Clear();

    /// <summary>Starts a server for the folder. Port 0 takes any free port.</summary>
    public static ContentServer Start(string folder, int port = 0)
    {
        var server = new ContentServer(folder, port);
        server.application.Start();
        server.Url = server.application.Urls.First();
        return server;
    }

    public void WaitForShutdown() => application.WaitForShutdown();

    public void Dispose()
    {
        application.StopAsync().GetAwaiter().GetResult();
        ((IDisposable)application).Dispose();
        files.Dispose();
    }

    /// <summary>
    /// Answers a request with a file of the folder, or passes it on when it belongs to the chat or the notifications. If a fault was set
    /// for the file, the answer is wrong in this way.
    /// </summary>
    async Task Answer(HttpContext context)
    {
        var request = context.Request;
        var response = context.Response;
        var path = request.Path.Value ?? "/";
        var rangeText = request.Headers.Range is [var range] ? " " + range : "";
        requests.Enqueue($"{request.Method} {path}{rangeText}");
        if (request.Path.StartsWithSegments(Schedules.Root, out var rest))
        {
            await schedules.Answer(context, rest.Value!.TrimStart('/'));
            return;
        }
        if (request.Path.StartsWithSegments(ChatRoom.Root))
        {
            await chat.Answer(context, Url);
            return;
        }
        var file = files.GetFileInfo(path);
        var fault = Faults.Take(path);
        if (!file.Exists || fault == Fault.NotFound)
        {
            response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }
        if (fault == Fault.LoginPage)
        {
            await Results.Text("<html>Welcome to our network!</html>", "text/html").ExecuteAsync(context);
            return;
        }
        var body = Read(file);
        switch (fault)
        {
            case Fault.ShortBody:
                body = body[..^1];
                break;
            case Fault.WrongDigest:
                // Change the last byte.
                body[^1] ^= 0xFF;
                break;
            case Fault.BrokenArchive:
                body = Truncate(body);
                break;
            case Fault.IgnoredRange:
                // Without this header, the whole file is sent below.
                request.Headers.Range = default;
                break;
            case Fault.CutBody or Fault.Stall:
                // Send only half of the announced length. After this, a stalled server waits until the client gives up.
                response.ContentLength = body.Length;
                await response.Body.WriteAsync(body.AsMemory(0, body.Length / 2));
                await response.Body.FlushAsync();
                if (fault == Fault.Stall) await Task.Delay(Timeout.Infinite, context.RequestAborted).ContinueWith(_ => { });
                return; // The body is too short, so the web server closes the connection.
        }
        await Results.Bytes(body, enableRangeProcessing: true).ExecuteAsync(context);
    }

    /// <summary>
    /// Returns the content of a file. Text files get the addresses of the servers. The patch list also describes the archives that the
    /// server sends broken (see <see cref="Faults"/>).
    /// </summary>
    byte[] Read(IFileInfo file)
    {
        var body = File.ReadAllBytes(file.PhysicalPath!);
        if (Path.GetExtension(file.Name) is not (".json" or ".txt")) return body;
        var text = Encoding.UTF8.GetString(body).Replace("{server}", Url).Replace("{game}", $"{IPAddress.Loopback}:{GamePort}");
        // The remote configuration is named after the operating system, as in "AndroidBackdoor.json". It contains the port of the game
        // server as a number, for which the placeholder "{game}" cannot be used.
        var isConfiguration = file.Name.StartsWith(GameConst.OsDir, StringComparison.Ordinal);
        if (file.Name == VersionConst.PatchInfoFileName) text = DescribeBrokenArchives(text);
        else if (GamePort != 0 && isConfiguration) text = SetGamePort(text);
        return Encoding.UTF8.GetBytes(text);
    }

    /// <summary>Writes the port of the running game server into the remote configuration.</summary>
    string SetGamePort(string text)
    {
        var configuration = Json.Read<BackdoorInfo>(text);
        configuration.ServerPort = GamePort;
        return Json.Write(configuration);
    }

    /// <summary>
    /// Writes the size and the digest of truncated archives into the patch list, for the fault <see cref="Fault.BrokenArchive"/>. So the
    /// client accepts the download, and notices the damage only when it unpacks the archive.
    /// </summary>
    string DescribeBrokenArchives(string text)
    {
        var list = Json.Read<VersionUpdateInfo>(text);
        var changed = false;
        foreach (var item in list.VersionUpdateItems)
        {
            foreach (var patch in item.Patches.Append(item.CrossPatchInfo.Patch))
            {
                var path = $"/{GameConst.OsDir}/{item.Version.GetVersionString()}/{patch.PatchName}";
                if (!Faults.Has(path, Fault.BrokenArchive)) continue;
                var broken = Truncate(File.ReadAllBytes(files.GetFileInfo(path).PhysicalPath!));
                patch.Md5 = ZipHelper.GetMD5HashFromFile(broken);
                patch.FileSize = (ulong)broken.Length;
                changed = true;
            }
        }
        return changed ? Json.Write(list) : text;
    }

    static byte[] Truncate(byte[] archive) => archive[..(archive.Length / 2)];
}
