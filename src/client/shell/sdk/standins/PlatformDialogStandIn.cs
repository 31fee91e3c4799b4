using Trelm.Content;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Replaces the dialogs that the platform's library shows on a device.</summary>
sealed class PlatformDialogStandIn : Component
{
    const string Template = "assets/trelm/hotfixresources/prefabs/ui/defaultui/platformdialog.prefab";

    /// <summary>Horizontal distance of the two buttons from the centre of the dialog. A single button is placed in the centre.</summary>
    const float ButtonX = 201f;

    public UILabel? title, content, leftLabel, rightLabel;
    public UIEventListener? left, right;

    /// <summary>Receives touches beside the dialog.</summary>
    public UIEventListener? beside;

    /// <summary>True when only the buttons close the dialog.</summary>
    bool mustAnswer;

    /// <summary>Shows a dialog. All texts are given as keys of the launch panels' text table. Each button closes the dialog.</summary>
    /// <param name="mustAnswer">True if the dialog stays open when the player presses the back key or touches the screen beside it.</param>
    public static void Show(
        string title, string content, string right, Action onRight,
        string? left = null, Action? onLeft = null, bool mustAnswer = false) => MainThread.Post(() =>
    {
        // Show() is called inside unmanaged functions, which no exception may leave. So the main thread creates the dialog later.
        var dialogObject = ResourcesUtil.SpawnGameObj(Template, UiModuleMgr.Instance.UiRootTrans);
        if (dialogObject?.Get<PlatformDialogStandIn>() is not { } dialog) return;
        dialog.mustAnswer = mustAnswer;
        if (dialog.beside.IsAlive()) dialog.beside.onClick = _ => dialog.Cancel();
        SetText(dialog.title, title);
        SetText(dialog.content, content);
        // A single button is placed in the centre of the dialog.
        dialog.SetButton(dialog.right, dialog.rightLabel, right, onRight, x: left is null ? 0f : ButtonX);
        dialog.SetButton(dialog.left, dialog.leftLabel, left, onLeft, x: -ButtonX);
    });

    protected override void OnEnabled() => GameLoop.Add(FramePhase.SystemDialogs, TakeBackKey);
    protected override void OnDisabled() => GameLoop.Remove(FramePhase.SystemDialogs, TakeBackKey);

    /// <summary>Closes the dialog when the back key is pressed. Like on a device, the game does not receive this key press.</summary>
    void TakeBackKey()
    {
        if (!Input.BackPressed) return;
        Input.Consume(Key.Escape);
        Cancel();
    }

    /// <summary>Closes the dialog without an answer, if this is allowed.</summary>
    void Cancel()
    {
        if (!mustAnswer) Close();
    }

    void Close() => ResourcesUtil.DespawnGameObj(Object, moveOutOfCamera: false, reparent: true);

    /// <summary>Sets the text, the action and the horizontal position of a button. A button without a text is hidden.</summary>
    void SetButton(UIEventListener? button, UILabel? label, string? text, Action? onClick, float x)
    {
        if (!button.IsAlive()) return;
        button.Object.SetActive(text is not null);
        button.Transform.LocalPosition = button.Transform.LocalPosition with { X = x };
        SetText(label, text);
        button.onClick = _ =>
        {
            Close();
            onClick?.Invoke();
        };
    }

    /// <summary>
    /// Shows a text in the language that the player has chosen last, even before the game has restarted in that language.
    /// </summary>
    static void SetText(UILabel? label, string? key)
    {
        if (!label.IsAlive() || key is null) return;
        var language = KeyValueStore.GetText("lang", VersionUpdateLanguage.currLang);
        var text = VersionUpdateLanguage.Current?.GetString(key, language);
        label.text = string.IsNullOrEmpty(text) ? key : text;
    }
}
