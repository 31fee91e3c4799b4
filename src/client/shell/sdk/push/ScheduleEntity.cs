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

sealed class PushEntity
{
    public string platform = "all";
    public AudienceEntity audience = new();
    public NotificationEntity notification = new();
}

sealed class AudienceEntity
{
    public string[] registration_id = [];
}

sealed class NotificationEntity
{
    public AndroidNotificationEntity android = new();
}

sealed class AndroidNotificationEntity
{
    public string title = "", alert = "";
}

sealed class TriggerEntity
{
    public SingleTriggerEntity single = new();
}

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
