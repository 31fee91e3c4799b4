using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;

namespace Trelm.Sample.Server;

/// <summary>A chat room for all players on this machine. It starts with some messages of invented players.</summary>
sealed class ChatRoom
{
    public const string Root = "/chat";

    /// <summary>Longest time that a request waits for a new message. After that it is answered without one.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(20);

    const int LongestMessage = 4096, Faces = 6;

    readonly List<string> said = [];
    readonly Lock guard = new();
    TaskCompletionSource news = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <param name="server">Address of the server, which also serves the players' pictures.</param>
    public async Task Answer(HttpContext context, string server)
    {
        Greet(server);
        var (request, response) = (context.Request, context.Response);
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

    void Greet(string server)
    {
        lock (guard)
        {
            if (said.Count > 0) return;
            foreach (var (user, name, text) in ChatGreetings.All) Say(server, user, name, text, isMarkup: true);
        }
    }

    void Say(string server, long user, string name, string text, bool isMarkup = false)
    {
        lock (guard)
        {
            said.Add(new JsonObject
            {
                ["id"] = said.Count, ["uid"] = user.ToString(), ["name"] = name, ["text"] = text, ["avatar"] = $"{server}/avatars/{user % Faces}.png", ["isMarkup"] = isMarkup,
            }.ToJsonString());
            news.SetResult();
            news = new(TaskCreationOptions.RunContinuationsAsynchronously);
        }
    }

    /// <summary>
    /// Returns the index for the next request, followed by the messages from the given index on, each on a line of its own. Waits if there
    /// are none yet.
    /// </summary>
    async Task<string> Next(int from, CancellationToken stop)
    {
        Task waiting;
        lock (guard)
        {
            if (from != said.Count) return string.Join('\n', said[(from < 0 ? said.Count : Math.Min(from, said.Count))..].Prepend($"{said.Count}"));
            waiting = news.Task;
        }
        await Task.WhenAny(waiting, Task.Delay(patience, stop));
        lock (guard) return string.Join('\n', said[from..].Prepend($"{said.Count}"));
    }

    string List(int start, int count)
    {
        lock (guard)
        {
            if (start < 0) start = Math.Max(0, said.Count - count);
            return $"[{string.Join(',', said.Skip(start).Take(count))}]";
        }
    }

    static long Number(Microsoft.AspNetCore.Http.HttpRequest request, string name) => long.TryParse(request.Query[name], out var number) ? number : 0;
}
