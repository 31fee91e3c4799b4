using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Stands in for the push SDK of a phone: notifications wait in a list, and are shown over the game when their time has come.</summary>
sealed class LocalPushStandIn : IPushSdk
{
    const string Template = "assets/trelm/hotfixresources/prefabs/ui/defaultui/notification.prefab";

    /// <summary>From one shown notification to the next.</summary>
    const float Height = 150f;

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
        foreach (var each in shown)
            if (each != null) EngineObject.Destroy(each);
        shown.Clear();
    }

    IEnumerator<Wait> Show(string content, string title, int delay)
    {
        yield return Wait.Seconds(delay);
        if (ResourcesUtil.SpawnGameObj(Template, UiModuleMgr.Instance.UiRootTrans) is not { } note) yield break;
        shown.RemoveAll(static each => each == null);
        var card = note.Transform.Find("Top/Card")!;
        card.LocalPosition += new Vector3(0f, -Height * shown.Count, 0f);
        card.Find("Title")!.Object.Get<UILabel>()!.text = title;
        card.Find("Text")!.Object.Get<UILabel>()!.text = content;
        UIEventListener.Get(card.Object).onClick = _ => EngineObject.Destroy(note);
        shown.Add(note);
    }
}
