using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Stands in for the dialogs that the platform's library shows by itself.</summary>
sealed class PlatformDialogStandIn : Component
{
    const string Template = "assets/trelm/hotfixresources/prefabs/ui/defaultui/platformdialog.prefab";

    /// <summary>A single button stands in the middle.</summary>
    const float ButtonX = 201f;

    public UILabel? title, content, leftLabel, rightLabel;
    public UIEventListener? left, right, beside;

    bool mustAnswer;

    /// <summary>Texts are named by their keys in the table of the launch panels. Each answer closes the dialog.</summary>
    /// <param name="mustAnswer">The back key and a touch beside the dialog don't close it.</param>
    public static void Show(string title, string content, string right, Action onRight, string? left = null, Action? onLeft = null, bool mustAnswer = false) => MainThread.Post(() =>
    {
        // not within the native call, which no exception may leave
        if (ResourcesUtil.SpawnGameObj(Template, UiModuleMgr.Instance.UiRootTrans)?.Get<PlatformDialogStandIn>() is not { } dialog) return;
        dialog.mustAnswer = mustAnswer;
        if (dialog.beside.IsAlive()) dialog.beside.onClick = _ => dialog.Leave();
        Write(dialog.title, title);
        Write(dialog.content, content);
        dialog.SetButton(dialog.right, dialog.rightLabel, right, onRight, left is null ? 0f : ButtonX);
        dialog.SetButton(dialog.left, dialog.leftLabel, left, onLeft, -ButtonX);
    });

    protected override void OnEnabled() => GameLoop.Add(FramePhase.SystemDialogs, TakeBackKey);
    protected override void OnDisabled() => GameLoop.Remove(FramePhase.SystemDialogs, TakeBackKey);

    /// <summary>As on a device, where the game does not hear of keys while the platform asks something.</summary>
    void TakeBackKey()
    {
        if (!Input.BackPressed) return;
        Input.Take(Key.Escape);
        Leave();
    }

    void Leave()
    {
        if (!mustAnswer) Close();
    }

    void Close() => ResourcesUtil.DespawnGameObj(Object, moveOutOfCamera: false, reparent: true);

    void SetButton(UIEventListener? button, UILabel? label, string? text, Action? onClick, float x)
    {
        if (!button.IsAlive()) return;
        button.Object.SetActive(text is not null);
        button.Transform.LocalPosition = button.Transform.LocalPosition with { X = x };
        Write(label, text);
        button.onClick = _ =>
        {
            Close();
            onClick?.Invoke();
        };
    }

    /// <summary>In the language that the player has chosen last, also before the game starts anew.</summary>
    static void Write(UILabel? label, string? key)
    {
        var language = KeyValueStore.GetText("lang", VersionUpdateLanguage.currLang);
        if (label.IsAlive() && key is not null) label.text = VersionUpdateLanguage.Current?.GetString(key, language) is { Length: > 0 } text ? text : key;
    }
}
