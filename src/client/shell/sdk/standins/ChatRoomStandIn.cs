using System.Text;
using Trelm.Content;

namespace Trelm.Shell;

/// <summary>The stand-in's line to the chat room on the content server.</summary>
static class ChatRoomStandIn
{
    static readonly TimeSpan pause = TimeSpan.FromSeconds(2);
    static readonly HttpClient client = new(new SocketsHttpHandler { Proxy = new OutsideProxy() }) { MaxResponseContentBufferSize = 16 << 20 };

    static string Room => VersionConst.BackdoorRootUrl + "/chat";

    /// <summary>Passes on what is said, on threads of its own, until it is told to stop.</summary>
    public static async Task Listen(Action<string> hear, CancellationToken stop)
    {
        // each answer begins with the number from which the next one goes on
        for (var next = "-1"; !stop.IsCancellationRequested;)
        {
            var lines = (await Ask($"next?from={next}", stop))?.Split('\n') ?? [""];
            // others may answer in the room's place, at once and without end: the login page of a public network does
            if (!int.TryParse(lines[0], out _))
            {
                await Task.Delay(pause, CancellationToken.None);
                continue;
            }
            next = lines[0];
            for (var i = 1; i < lines.Length && !stop.IsCancellationRequested; i++) hear(lines[i]);
        }
    }

    public static async Task Say(long user, string message)
    {
        try
        {
            using var content = new StringContent(message, Encoding.UTF8, "application/json");
            using var answer = await client.PostAsync($"{Room}/say?uid={user}", content);
        }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException) { Log.Warning($"The chat room can't be reached: {exception.Message}"); }
    }

    /// <returns>Null where nothing came.</returns>
    public static async Task<string?> Ask(string question, CancellationToken stop = default)
    {
        try { return await client.GetStringAsync($"{Room}/{question}", stop); }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException) { return null; }
    }
}
