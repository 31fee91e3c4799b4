using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>Plays the click sounds of a button, a toggle, a tab or the icon of an item.</summary>
/// <remarks>
/// The control can belong to either of the two systems of the user interface. A widget calls <see cref="OnClick"/> by its name. A control
/// of a canvas (<see cref="CanvasButton"/> or <see cref="CanvasToggle"/>) calls the listener that <see cref="OnStarted"/> adds.
/// </remarks>
[Exposed]
public sealed class UIButtonSFX : Component
{
    /// <summary>The kind of control on the object, which decides what sounds a click has.</summary>
    public enum ButtonType { Button, Toggle, Tab, ItemIcon }

    /// <summary>An additional sound of a click.</summary>
    [Exposed]
    public sealed class SFXWithCondition
    {
        /// <summary>For a toggle, the state in which this sound plays after a click: "True" or "False".</summary>
        public string Condition = "";
        public string EventPath = "";
    }

    /// <summary>
    /// Names the click sound for a sprite of an atlas, for example for an item that is shown by this sprite. The client only stores these
    /// records. Scripts can read them and play the sound.
    /// </summary>
    [Exposed]
    public sealed class SFXInfo
    {
        public string atlas = "", sprite = "", path = "";

        public string? name => atlas.Length + sprite.Length == 0 ? null : $"{atlas}.{sprite}";
    }

    /// <summary>Path of the click sound, or empty for none.</summary>
    public string EventPath = "";

    /// <summary>
    /// Path of the fallback sound. It plays for each tab, and for the icon of an item if <see cref="LuaOverrided"/> is set and
    /// <see cref="SFXList"/> is empty.
    /// </summary>
    public string ColorOverrideEventPath = "event:/UI/UI_button_unable";

    public ButtonType type;

    /// <summary>True when scripts choose the sound of an item's icon, by setting <see cref="ColorOverrideEventPath"/>.</summary>
    public bool LuaOverrided;

    /// <summary>Object with the icon of the item.</summary>
    public GameObject? Source;

    public List<SFXInfo> sprite2sfxTable = [];
    public List<SFXWithCondition> SFXList = [];

    /// <summary>
    /// Plays the sounds of a click. For a toggle this is delayed, because the toggle may get the same click after this
    /// component, and the sound depends on its new state.
    /// </summary>
    public void OnClick()
    {
        if (type == ButtonType.Toggle) After(0f, PlayOneShot);
        else PlayOneShot();
    }

    /// <summary>
    /// Plays the sounds of a click. Buttons and toggles play their own sound (<see cref="EventPath"/>), and all types except tabs play the
    /// additional sounds in <see cref="SFXList"/>. Tabs play the fallback sound (<see cref="ColorOverrideEventPath"/>). So does the icon of
    /// an item without an additional sound, if scripts choose its sound.
    /// </summary>
    public void PlayOneShot()
    {
        var needsFallback = type switch
        {
            ButtonType.Button or ButtonType.Toggle => false,
            // Scripts choose the sound of an icon by setting the fallback. Without them, the icon has only the additional sounds.
            ButtonType.ItemIcon => LuaOverrided,
            _ => true,
        };
        if (type is ButtonType.Button or ButtonType.Toggle) Play(EventPath);
        if (type != ButtonType.Tab)
        {
            foreach (var sound in SFXList)
            {
                if (type == ButtonType.Toggle && !IsToggleInState(sound.Condition)) continue;
                // An additional sound replaces the fallback.
                needsFallback = false;
                Play(sound.EventPath);
            }
        }
        if (needsFallback) Play(ColorOverrideEventPath);
    }

    /// <summary>Subscribes to the click of a canvas button, or to the change of a canvas toggle.</summary>
    protected override void OnStarted()
    {
        var isItemIcon = type == ButtonType.ItemIcon;
        var soundsOnClick = type == ButtonType.Button || isItemIcon && LuaMgr.Running is not null;
        if (type == ButtonType.Toggle) Get<CanvasToggle>()?.Changed.Add(PlayOneShot);
        else if (soundsOnClick) Get<CanvasButton>()?.Clicked.Add(PlayOneShot);
        if (isItemIcon && !Source.IsAlive()) Source = Transform.Parent?.Find("image_icon")?.Object;
    }

    /// <summary>Returns true when the toggle of this object is in the given state, "True" or "False".</summary>
    bool IsToggleInState(string condition)
    {
        var state = Get<CanvasToggle>()?.IsOn ?? Get<ToggleButton>()?.value;
        return state is { } isOn && condition.Equals(isOn ? "True" : "False", StringComparison.OrdinalIgnoreCase);
    }

    static void Play(string path)
    {
        if (path.Length > 0) AudioManager.Instance?.PlayOneShot(path);
    }
}
