using System.Text.Json.Nodes;
using Trelm.Content;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests notifications from the push service and from the device itself.</summary>
public sealed class LuaAssistantPushUtilTests : ContentFixture
{
    readonly List<string> warnings = [];

    public LuaAssistantPushUtilTests()
    {
        ServiceSettings.Current = new() { PushAppKey = "key", PushMasterSecret = "secret" };
    }

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind == LogKind.Warning) warnings.Add(text);
    }

    [Fact]
    public void Scheduled_notifications_stay_in_the_service_until_they_are_deleted()
    {
        // This is the text "key:secret" in Base64.
        Assert.Equal("Basic a2V5OnNlY3JldA==", LuaAssistantPushUtil.GenHeaders()["Authorization"]);

        // Schedule two notifications: one for tomorrow, and one for the next second.
        const int Day = 24 * 3600;
        // The service stores times in whole seconds, so the stored time may be up to a second too early.
        var earliestTime = DateTime.Now.AddSeconds(-1);
        LuaAssistantPushUtil.AddScheduleNotification(content: "Übung", title: "Depot", secs: Day, name: "one");
        LuaAssistantPushUtil.AddScheduleNotification(content: "b", title: "B", secs: 1, name: "two");
        RunUntil(() => Schedules().Count == 2);

        // The service has received the first one with all fields in the defined order, and for this device only.
        var schedule = Schedules().Single(each => (string)each!["name"]! == "one")!;
        Assert.Equal(["schedule_id", "name", "push", "enabled", "trigger"], schedule.AsObject().Select(field => field.Key));
        Assert.Equal("Übung", (string)schedule["push"]!["notification"]!["android"]!["alert"]!);
        Assert.Single(schedule["push"]!["audience"]!["registration_id"]!.AsArray());
        var time = DateTime.Parse((string)schedule["trigger"]!["single"]!["time"]!);
        Assert.InRange(time, earliestTime.AddDays(1), DateTime.Now.AddDays(1));

        // Another player schedules a notification, too. It must not be deleted together with the others.
        using var other = new HttpRequest(VersionConst.BackdoorRootUrl + "/v3/schedules", "POST", "{}"u8.ToArray())
            .Header("Authorization", "Basic x").Send();
        RunUntil(() => Schedules().Count == 3);
        LuaAssistantPushUtil.ClearAllScheduleNotification();
        RunUntil(() => Schedules().Count == 1);

        // The service responds with the status 404 for an unknown notification. This is only a warning.
        LuaAssistantPushUtil.RemoveScheduleNotification("gone");
        RunUntil(() => warnings.Count == 1);
        Assert.Single(Schedules());
        Assert.Contains("404", warnings[0]);
    }

    [Fact]
    public void Each_local_notification_has_its_own_id()
    {
        // KelpoGameObject starts the push SDK with the name of its object, and removes old notifications.
        var device = PushSdk.Install();
        new GameObject("receiver").Add<KelpoGameObject>();
        GameLoop.Step();
        LuaAssistantPushUtil.AddLocalNotification("text", "title", sec: 5);
        LuaAssistantPushUtil.AddLocalNotification("text", "title", sec: 6);
        string[] expected = ["debug False", "init receiver", "clear waiting", "clear shown", "title: text in 5", "title: text in 6"];
        Assert.Equal(expected, device.Calls);
        Assert.Equal(1, device.Ids[1] - device.Ids[0]);
    }

    /// <summary>Returns the first page of the notifications that the service has stored for all players.</summary>
    static JsonArray Schedules()
    {
        using var request = new HttpRequest(VersionConst.BackdoorRootUrl + "/v3/schedules?page=1")
            .Header("Authorization", "Basic x").Send();
        WaitFor(() => request.IsDone);
        return JsonNode.Parse(request.Text)!["schedules"]!.AsArray();
    }
}
