namespace Trelm.Battle;

/// <summary>Shows a model by whether its group's moment has come. So far it keeps the moments and tells its live components of a change.</summary>
public class DisplayModelBasedOnTimeCtrl : Component
{
    static readonly Dictionary<string, int> transTimes = [];
    static readonly List<DisplayModelBasedOnTimeCtrl> shown = [];

    public string group = "";

    /// <summary>Sets a group's moment in Unix seconds.</summary>
    public static void SetTransModelUnixTime(string group, int unixTime)
    {
        transTimes[group] = unixTime;
        foreach (var model in shown.ToArray())
            if (model.group == group) model.OnTransTimeChanged();
    }

    /// <summary>0 for a group without a moment.</summary>
    public static int GetTransModelUnixTime(string group) => transTimes.GetValueOrDefault(group);

    protected virtual void OnTransTimeChanged() { }

    protected override void OnEnabled() => shown.Add(this);
    protected override void OnDisabled() => shown.Remove(this);
}
