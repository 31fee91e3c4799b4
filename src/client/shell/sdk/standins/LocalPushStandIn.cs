using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Stands in for the push SDK of a phone: notifications wait in a list, and are shown over the game when their time has come.</summary>
sealed class LocalPushStandIn : IPushSdk
{
    const string Template = "assets/trelm/hotfixresources/prefabs/ui/defaultui/notification.prefab";

    /// <summary>Where the first notification stands below the upper edge, and how far the next one is from it.</summary>
    const float Top = 96f, Height = 150f;

    readonly List<Routine> waiting = [];
    readonly List<GameObject> shown = [];

    public void Init(string receiver) { }
    public void SetDebug(bool isOn) { }
    public string GetRegistrationId() => MovrinSDKUtil.GetDeviceId();

    public void AddLocalNotification(int builderId, string content, string title, int id, int delay, string extras) =>
        waiting.Add(Routine.Start(Show(content, title, delay)));

    public void ClearLocalNotifications()
    {
        foreach (var each in waiting) each.Stop();
        waiting.Clear();
    }

    public void ClearAllNotifications()
    {
        while (shown.Count > 0) Remove(shown[^1]);
    }

    IEnumerator<Wait> Show(string content, string title, int delay)
    {
        yield return Wait.Seconds(delay);
        if (ResourcesUtil.SpawnGameObj(Template, UiModuleMgr.Instance.UiRootTrans) is not { } note) yield break;
        var card = note.Transform.Find("Top/Card")!;
        card.LocalPosition = new(0f, -Top - Height * shown.Count, 0f);
        card.Find("Title")!.Object.Get<UILabel>()!.text = title;
        card.Find("Text")!.Object.Get<UILabel>()!.text = content;
        UIEventListener.Get(card.Object).onClick = _ => Remove(note);
        shown.Add(note);
    }

    void Remove(GameObject note)
    {
        shown.Remove(note);
        if (note != null) ResourcesUtil.DespawnGameObj(note, moveOutOfCamera: false, reparent: true);
    }
}
