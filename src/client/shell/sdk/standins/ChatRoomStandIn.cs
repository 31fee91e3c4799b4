using System.Text;
using Trelm.Content;

namespace Trelm.Shell;

/// <summary>Connects the stand-in of the chat library with the chat room on the content server.</summary>
static class ChatRoomStandIn
{
    /// <summary>
    /// Message number that the first request asks for. No message has this number. The chat room then responds only with the number that
    /// its next message will have, so the player receives only messages that are written from now on.
    /// </summary>
    const string OnlyNewMessages = "-1";

    /// <summary>Time to wait after a failed request for new messages.</summary>
    static readonly TimeSpan retryDelay = TimeSpan.FromSeconds(2);

    static readonly HttpClient client = new(new SocketsHttpHandler { Proxy = new OutsideProxy() })
    {
        MaxResponseContentBufferSize = 16 << 20,
    };

    /// <summary>Address of the chat room.</summary>
    static string Room => VersionConst.BackdoorRootUrl + "/chat";

    /// <summary>Waits for new messages and passes each to the callback, on background threads, until it is cancelled.</summary>
    public static async Task Listen(Action<string> onMessage, CancellationToken stop)
    {
        // The chat room numbers its messages. The first line of each response is the number from which the next request continues.
        var nextNumber = OnlyNewMessages;
        while (!stop.IsCancellationRequested)
        {
            var response = await Request($"next?from={nextNumber}", stop);
            var lines = response?.Split('\n') ?? [""];
            // If the first line is no number, the request has failed, or something else has responded, such as the login page of a public
            // network. Wait before the next attempt, because such responses come immediately and would repeat without end.
            if (!int.TryParse(lines[0], out _))
            {
                // Do not pass the token of this method: a cancelled delay would throw an exception.
                await Task.Delay(retryDelay, CancellationToken.None);
                continue;
            }
            nextNumber = lines[0];
            for (var i = 1; i < lines.Length && !stop.IsCancellationRequested; i++) onMessage(lines[i]);
        }
    }

    /// <summary>Sends a player's message to the chat room. A failure is only logged.</summary>
    public static async Task Say(long user, string message)
    {
        try
        {
            using var content = new StringContent(message, Encoding.UTF8, "application/json");
            using var answer = await client.PostAsync($"{Room}/say?uid={user}", content);
        }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException)
        {
            Log.Warning($"The chat room can't be reached: {exception.Message}");
        }
    }

    /// <summary>Sends a request to the chat room. Returns the response, or null when the request failed.</summary>
    public static async Task<string?> Request(string path, CancellationToken stop = default)
    {
        try { return await client.GetStringAsync($"{Room}/{path}", stop); }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException) { return null; }
    }
}
