using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;

namespace Trelm.Sample.Server;

/// <summary>A chat room for all players on this machine. It starts with some messages of invented players.</summary>
sealed class ChatRoom
{
    public const string Root = "/chat";

    /// <summary>Longest time that a request waits for a new message. After that it is answered without one.</summary>
    static readonly TimeSpan longestWait = TimeSpan.FromSeconds(20);

    const int LongestMessage = 4096, PictureCount = 6;

    /// <summary>All messages as JSON, the oldest first.</summary>
    readonly List<string> messages = [];
    readonly Lock guard = new();

    /// <summary>Completed by the next message, and then replaced.</summary>
    TaskCompletionSource nextMessage = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <summary>
    /// Answers a request of the chat: "/say" adds a message, "/next" waits for new ones, and "/list" returns a part of the older ones.
    /// </summary>
    /// <param name="server">Address of the server, which also serves the players' pictures.</param>
    public async Task Answer(HttpContext context, string server)
    {
        AddGreetingsOnce(server);
        var request = context.Request;
        var response = context.Response;
        switch (request.Path.Value![Root.Length..])
        {
            case "/say" when request.ContentLength <= LongestMessage && await JsonNode.ParseAsync(request.Body) is JsonObject message:
                Say(server, Number(request, "uid"), message["name"]?.ToString() ?? "", message["text"]?.ToString() ?? "");
                break;
            case "/next":
                await response.WriteAsync(await Next((int)Number(request, "from"), context.RequestAborted));
                break;
            case "/list":
                await response.WriteAsync(List((int)Number(request, "start"), (int)Number(request, "count")));
                break;
            default:
                response.StatusCode = StatusCodes.Status400BadRequest;
                break;
        }
    }

    void AddGreetingsOnce(string server)
    {
        lock (guard)
        {
            if (messages.Count > 0) return;
            foreach (var (user, name, text) in ChatGreetings.All) Say(server, user, name, text, isMarkup: true);
        }
    }

    /// <summary>Adds a message, and wakes up all requests that wait for one.</summary>
    /// <param name="isMarkup">True when the client may show the text with colours, pictures and buttons.</param>
    void Say(string server, long user, string name, string text, bool isMarkup = false)
    {
        lock (guard)
        {
            var message = new JsonObject
            {
                ["id"] = messages.Count,
                ["uid"] = user.ToString(),
                ["name"] = name,
                ["text"] = text,
                ["avatar"] = $"{server}/avatars/{user % PictureCount}.png",
                ["isMarkup"] = isMarkup,
            };
            messages.Add(message.ToJsonString());
            nextMessage.SetResult();
            nextMessage = new(TaskCreationOptions.RunContinuationsAsynchronously);
        }
    }

    /// <summary>Waits for a message with the given index, and returns all messages from there on as <see cref="ListFrom"/> does.</summary>
    /// <param name="from">Index of the first message to return. If it is negative, only the index for the next request is returned.</param>
    async Task<string> Next(int from, CancellationToken stop)
    {
        Task message;
        lock (guard)
        {
            // After a restart, the server has fewer messages than a client has seen. Tell the client at which index to continue.
            var isAfterRestart = from > messages.Count;
            if (from < 0 || isAfterRestart) return ListFrom(messages.Count);
            if (from < messages.Count) return ListFrom(from);
            message = nextMessage.Task;
        }
        await Task.WhenAny(message, Task.Delay(longestWait, stop));
        lock (guard) return ListFrom(from);
    }

    /// <summary>Returns the index for the next request, and then each message from the given index on in a line of its own.</summary>
    string ListFrom(int start) => string.Join('\n', messages[start..].Prepend($"{messages.Count}"));

    /// <summary>Returns some messages as a JSON list. With a negative start, these are the latest ones.</summary>
    string List(int start, int count)
    {
        lock (guard)
        {
            if (start < 0) start = Math.Max(0, messages.Count - count);
            return $"[{string.Join(',', messages.Skip(start).Take(count))}]";
        }
    }

    static long Number(Microsoft.AspNetCore.Http.HttpRequest request, string name) =>
        long.TryParse(request.Query[name], out var number) ? number : 0;
}
