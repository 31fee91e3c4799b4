using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;

namespace Trelm.Sample.Server;

/// <summary>
/// Stores the push notifications that clients schedule, so that they can list and delete them. No notification is ever sent.
/// </summary>
sealed class Schedules
{
    public const string Root = "/v3/schedules";
    const int PageSize = 50;

    readonly Dictionary<string, JsonNode> byId = [];
    readonly Lock guard = new();

    /// <summary>Answers a request: DELETE removes the notification with this id, POST adds one, and GET lists a page of them.</summary>
    public async Task Answer(HttpContext context, string id)
    {
        var request = context.Request;
        // As the real push service does, refuse requests without a user and a password. Here, any user and password will do.
        if (!request.Headers.Authorization.ToString().StartsWith("Basic "))
        {
            context.Response.StatusCode = 401;
            return;
        }
        if (request.Method == "DELETE")
        {
            lock (guard) context.Response.StatusCode = byId.Remove(id) ? 200 : 404;
            return;
        }
        var answer = request.Method == "POST" ? Add(await JsonNode.ParseAsync(request.Body)) : Page(request.Query["page"]);
        await Results.Text(answer.ToJsonString(), "application/json").ExecuteAsync(context);
    }

    JsonNode Add(JsonNode? schedule)
    {
        var id = Guid.NewGuid().ToString();
        schedule!["schedule_id"] = id;
        lock (guard) byId[id] = schedule;
        return new JsonObject { ["schedule_id"] = id, ["name"] = schedule["name"]?.DeepClone() };
    }

    /// <summary>Returns a page of the list. The pages are numbered from 1, and any other text means the first one.</summary>
    JsonNode Page(string? text)
    {
        var page = int.TryParse(text, out var number) && number > 0 ? number : 1;
        lock (guard)
        {
            return new JsonObject
            {
                ["total_count"] = byId.Count,
                ["total_pages"] = (byId.Count + PageSize - 1) / PageSize,
                ["page"] = page,
                ["schedules"] = new JsonArray([.. byId.Values.Skip((page - 1) * PageSize).Take(PageSize).Select(each => each.DeepClone())]),
            };
        }
    }
}
