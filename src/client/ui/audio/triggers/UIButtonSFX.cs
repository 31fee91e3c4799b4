using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>
/// Plays the click sounds of a button, a toggle, a tab or the icon of an item. Widgets call <see cref="OnClick"/> by its name; the buttons
/// and toggles of a canvas call the listeners that <see cref="OnStarted"/> adds.
/// </summary>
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

    /// <summary>Assigns a sound to a sprite of an atlas. Only scripts use it.</summary>
    [Exposed]
    public sealed class SFXInfo
    {
        public string atlas = "", sprite = "", path = "";

        public string? name => atlas.Length + sprite.Length == 0 ? null : $"{atlas}.{sprite}";
    }

    /// <summary>Path of the click sound, or empty for none.</summary>
    public string EventPath = "";

    /// <summary>Path of the sound that plays when no other sound is defined for the type.</summary>
    public string ColorOverrideEventPath = "event:/UI/UI_button_unable";

    public ButtonType type;

    /// <summary>True when scripts choose the sound of an item's icon.</summary>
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
    /// Plays the sounds of a click: for buttons and toggles their own sound, and for all types except tabs the additional sounds. Without
    /// any of these, the fallback plays.
    /// </summary>
    public void PlayOneShot()
    {
        var needsFallback = type switch
        {
            ButtonType.Button or ButtonType.Toggle => false,
            ButtonType.ItemIcon => LuaOverrided,  // By itself, the icon of an item is silent.
            _ => true,
        };
        if (type is ButtonType.Button or ButtonType.Toggle) Play(EventPath);
        if (type != ButtonType.Tab)
        {
            foreach (var sound in SFXList)
            {
                if (type == ButtonType.Toggle && !IsToggleInState(sound.Condition)) continue;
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
