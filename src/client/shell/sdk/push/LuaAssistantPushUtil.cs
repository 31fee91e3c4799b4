using System.Globalization;
using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>
/// Lets scripts notify the player at a time when the game is not open. Local notifications come from the device itself, scheduled ones
/// from the push service.
/// </summary>
[Exposed]
public static class LuaAssistantPushUtil
{
    /// <summary>Id of this device in the push service, or empty until it is known.</summary>
    static string cachedRegistrationId = "";

    /// <summary>Id of the next local notification.</summary>
    static int m_PushGrowingId = 1;

    static LuaAssistantPushUtil() => App.RunEnded += static () =>
    {
        cachedRegistrationId = "";
        m_PushGrowingId = 1;
    };

    /// <summary>Address of the push service's list of scheduled notifications.</summary>
    static string ScheduleApiUrl
    {
        get
        {
            var pushUrl = ServiceSettings.Current.PushUrl;
            var rootUrl = string.IsNullOrEmpty(pushUrl) ? VersionConst.BackdoorRootUrl : pushUrl;
            return rootUrl + "/v3/schedules";
        }
    }

    /// <summary>Lets the device show a notification after some seconds.</summary>
    public static void AddLocalNotification(string? content, string? title, int sec) =>
        IPushSdk.Current.AddLocalNotification(builderId: 0, content ?? "", title ?? "", m_PushGrowingId++, sec, extras: "");

    /// <summary>Cancels the local notifications that have not been shown yet.</summary>
    public static void ClearAllLocalNotification() => IPushSdk.Current.ClearLocalNotifications();

    /// <summary>Removes the notifications that are currently shown.</summary>
    public static void ClearAllDisplayNotification() => IPushSdk.Current.ClearAllNotifications();

    /// <summary>Returns the id of this device in the push service, or an empty text until it is known.</summary>
    public static string GetRegistrationId()
    {
        if (cachedRegistrationId.Length == 0) cachedRegistrationId = IPushSdk.Current.GetRegistrationId();
        return cachedRegistrationId;
    }

    /// <summary>Lets the push service notify this device after some seconds.</summary>
    /// <param name="name">Name of the entry in the service's list.</param>
    public static void AddScheduleNotification(string? content, string? title, int secs, string? name)
    {
        var schedule = new ScheduleEntity { name = name ?? "" };
        schedule.trigger.single.time = DateTime.Now.AddSeconds(secs).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        schedule.push.audience.registration_id = [GetRegistrationId()];
        schedule.push.notification.android.title = title ?? "";
        schedule.push.notification.android.alert = content ?? "";
        var body = Encoding.UTF8.GetBytes(Json.Write(schedule));
        Send(new(ScheduleApiUrl, "POST", body), "A notification could not be scheduled");
    }

    /// <summary>
    /// Deletes the scheduled notifications of this device, over the next frames. Only those on the first page of the service's list are
    /// found.
    /// </summary>
    public static void ClearAllScheduleNotification() => Routine.Start(ClearSchedules());

    public static void RemoveScheduleNotification(string scheduleId) =>
        Send(new($"{ScheduleApiUrl}/{Uri.EscapeDataString(scheduleId)}", "DELETE"), "A scheduled notification could not be deleted");

    /// <summary>Returns the headers for requests to the push service, which contain its credentials.</summary>
    public static Dictionary<string, string> GenHeaders() => new()
    {
        ["Content-Type"] = "application/json",
        ["Accept"] = "application/json",
        ["Authorization"] = "Basic " + Base64Encode($"{ServiceSettings.Current.PushAppKey}:{ServiceSettings.Current.PushMasterSecret}"),
    };

    public static string Base64Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    /// <summary>Requests the first page of scheduled notifications, and deletes those for this device.</summary>
    static IEnumerator<Wait> ClearSchedules()
    {
        using var request = WithHeaders(new(ScheduleApiUrl + "?page=1")).Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            DebugUtil.LogW($"The scheduled notifications could not be listed: {request.Error}");
            yield break;
        }
        var list = Json.Read<ScheduleListResponseEntity>(request.Text);
        // "There is more than one page of notifications. The client will miss some of them."
        if (list.total_pages > 1) DebugUtil.LogE("实际推送数量超过一页，客户端将出现处理遗漏！");
        // The service lists the notifications of all players, so select those for this device.
        foreach (var schedule in list.schedules)
        {
            var isForThisDevice = schedule.push.audience.registration_id.Contains(GetRegistrationId());
            if (isForThisDevice) RemoveScheduleNotification(schedule.schedule_id);
        }
    }

    static HttpRequest WithHeaders(HttpRequest request)
    {
        foreach (var (name, value) in GenHeaders()) request.Header(name, value);
        return request;
    }

    /// <summary>Sends a request to the push service. If it fails, logs the given text and the error.</summary>
    static void Send(HttpRequest request, string failure)
    {
        WithHeaders(request).Send();
        Routine.Start(Finish());

        IEnumerator<Wait> Finish()
        {
            yield return Wait.Until(() => request.IsDone);
            if (request.Failed) DebugUtil.LogW($"{failure}: {request.Error}");
            request.Dispose();
        }
    }
}
