using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Replaces the push SDK of a phone: shows each notification over the game when its time has come.</summary>
sealed class LocalPushStandIn : IPushSdk
{
    const string Template = "assets/trelm/hotfixresources/prefabs/ui/defaultui/notification.prefab";

    /// <summary>Distance of the first notification from the upper edge of the screen, in UI units.</summary>
    const float Top = 96f;

    /// <summary>Distance from one notification to the next, in UI units.</summary>
    const float Height = 150f;

    /// <summary>Seconds after which a notification closes by itself, because it covers buttons of the game.</summary>
    const float Stay = 8f;

    /// <summary>One routine for each scheduled notification, which waits for its time and then shows it.</summary>
    readonly List<Routine> waiting = [];

    /// <summary>The visible notifications, each with the routine that closes it after a while.</summary>
    readonly List<(GameObject Note, Routine Closing)> shown = [];

    public void Init(string receiver) { }
    public void SetDebug(bool isOn) { }
    public string GetRegistrationId() => MovrinSDKUtil.GetDeviceId();

    public void AddLocalNotification(int builderId, string content, string title, int id, int delay, string extras)
    {
        waiting.RemoveAll(static each => each.IsDone);
        waiting.Add(Routine.Start(Show(content, title, delay)));
    }

    public void ClearLocalNotifications()
    {
        foreach (var each in waiting) each.Stop();
        waiting.Clear();
    }

    public void ClearAllNotifications()
    {
        while (shown.Count > 0) Remove(shown[^1].Note);
    }

    /// <summary>Waits for some seconds and then shows a notification, which closes when the player touches it or after a while.</summary>
    IEnumerator<Wait> Show(string content, string title, int delay)
    {
        yield return Wait.Seconds(delay);
        if (ResourcesUtil.SpawnGameObj(Template, UiModuleMgr.Instance.UiRootTrans) is not { } note) yield break;
        var card = note.Transform.Find("Top/Card")!;
        card.Find("Title")!.Object.Get<UILabel>()!.text = title;
        card.Find("Text")!.Object.Get<UILabel>()!.text = content;
        UIEventListener.Get(card.Object).onClick = _ => Remove(note);
        shown.Add((note, Routine.Start(CloseLater(note))));
        Arrange();
    }

    IEnumerator<Wait> CloseLater(GameObject note)
    {
        yield return Wait.Seconds(Stay);
        Remove(note);
    }

    /// <summary>Closes a notification, and moves the others up.</summary>
    void Remove(GameObject note)
    {
        var index = shown.FindIndex(each => each.Note == note);
        if (index < 0) return;
        shown[index].Closing.Stop();
        shown.RemoveAt(index);
        if (note != null) ResourcesUtil.DespawnGameObj(note, moveOutOfCamera: false, reparent: true);
        Arrange();
    }

    /// <summary>Places the visible notifications one below the other.</summary>
    void Arrange()
    {
        for (var i = 0; i < shown.Count; i++)
        {
            var note = shown[i].Note;
            if (note.IsAlive()) note.Transform.Find("Top/Card")!.LocalPosition = new(0f, -Top - Height * i, 0f);
        }
    }
}
