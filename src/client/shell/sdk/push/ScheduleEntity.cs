namespace Trelm.Shell;

// These classes are records of the push service's interface, which defines the names and the order of their fields.

/// <summary>A notification that the push service sends at a set time.</summary>
sealed class ScheduleEntity
{
    /// <summary>Assigned by the service.</summary>
    public string schedule_id = "";
    public string name = "";
    public PushEntity push = new();
    public bool enabled = true;
    public TriggerEntity trigger = new();
}

/// <summary>The message that the push service sends, and its receivers.</summary>
sealed class PushEntity
{
    public string platform = "all";
    public AudienceEntity audience = new();
    public NotificationEntity notification = new();
}

/// <summary>The devices that receive a notification, by their ids in the push service.</summary>
sealed class AudienceEntity
{
    public string[] registration_id = [];
}

/// <summary>The content of a notification for each kind of device.</summary>
sealed class NotificationEntity
{
    public AndroidNotificationEntity android = new();
}

/// <summary>The title and the text of a notification on an Android device.</summary>
sealed class AndroidNotificationEntity
{
    public string title = "", alert = "";
}

/// <summary>When the push service sends a notification.</summary>
sealed class TriggerEntity
{
    public SingleTriggerEntity single = new();
}

/// <summary>The time of a notification that is sent once.</summary>
sealed class SingleTriggerEntity
{
    /// <summary>Local time in the format "yyyy-MM-dd HH:mm:ss".</summary>
    public string time = "";
}

/// <summary>One page of the service's list of scheduled notifications.</summary>
sealed class ScheduleListResponseEntity
{
    public int total_count, total_pages, page;
    public ScheduleEntity[] schedules = [];
}
