namespace Trelm.Shell;

// the push service's records: names and order of the fields are those of its interface

/// <summary>A notification that the push service sends at a set time.</summary>
sealed class ScheduleEntity
{
    /// <summary>Given by the service.</summary>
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
    /// <summary>Local, as "yyyy-MM-dd HH:mm:ss".</summary>
    public string time = "";
}

/// <summary>One page of the schedules that the service keeps.</summary>
sealed class ScheduleListResponseEntity
{
    public int total_count, total_pages, page;
    public ScheduleEntity[] schedules = [];
}
