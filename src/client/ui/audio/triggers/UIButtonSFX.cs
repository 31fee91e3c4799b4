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

    /// <summary>An additional sound of a click. For a toggle, it has a condition: the state that the click leads to.</summary>
    [Exposed]
    public sealed class SFXWithCondition
    {
        /// <summary>For a toggle, the state in which this sound plays after a click: "True" or "False".</summary>
        public string Condition = "";
        public string? EventPath = "";
    }

    /// <summary>
    /// Names the click sound for a sprite of an atlas, for example for an item that is shown by this sprite. The client only stores these
    /// records. Scripts can read them and play the sound.
    /// </summary>
    [Exposed]
    public sealed class SFXInfo
    {
        public string atlas = "", sprite = "", path = "";

        /// <summary>The atlas and the sprite as one text, or null when both are empty.</summary>
        public string? name
        {
            get => atlas.Length + sprite.Length == 0 ? null : $"{atlas}.{sprite}";
            // Scripts may assign a name. Ignore it, because the name always follows from the atlas and the sprite.
            set { }
        }
    }

    /// <summary>Path of the click sound, or empty for none.</summary>
    public string? EventPath = "";

    /// <summary>
    /// Path of the fallback sound for controls that have no other sound. These are all tabs, and the icons of items if
    /// <see cref="LuaOverrided"/> is set and <see cref="SFXList"/> is empty. Despite the name, colours do not matter.
    /// </summary>
    public string? ColorOverrideEventPath = "event:/UI/UI_button_unable";

    public ButtonType type;

    /// <summary>True when scripts choose the sound of an item's icon, by setting <see cref="ColorOverrideEventPath"/>.</summary>
    public bool LuaOverrided;

    /// <summary>For the icon of an item, the object that shows the item's picture. The client only stores it for scripts.</summary>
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

    /// <summary>Plays the sounds of a click. The type of the control decides which ones.</summary>
    /// <remarks>
    /// Button: its own sound (<see cref="EventPath"/>) and the additional sounds (<see cref="SFXList"/>).<br/>
    /// Toggle: its own sound and the additional sounds for its new state.<br/>
    /// Icon of an item: the additional sounds. If there are none, the fallback sound (<see cref="ColorOverrideEventPath"/>).<br/>
    /// Tab: only the fallback sound.
    /// </remarks>
    public void PlayOneShot()
    {
        var needsFallback = type switch
        {
            ButtonType.Button or ButtonType.Toggle => false,
            // An icon has a fallback sound only if scripts have chosen one.
            ButtonType.ItemIcon => LuaOverrided,
            // Only tabs are left.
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

    /// <summary>
    /// Subscribes to the click of a canvas button, or to the change of a canvas toggle. Tabs play their sound only when
    /// <see cref="OnClick"/> is called.
    /// </summary>
    protected override void OnStarted()
    {
        var isItemIcon = type == ButtonType.ItemIcon;
        // Scripts choose the sound of an item's icon, so the icon is silent without them.
        var soundsOnClick = type == ButtonType.Button || isItemIcon && LuaMgr.Running is not null;
        if (type == ButtonType.Toggle) Get<CanvasToggle>()?.Changed.Add(PlayOneShot);
        else if (soundsOnClick) Get<CanvasButton>()?.Clicked.Add(PlayOneShot);
        // Let scripts find the picture of the item.
        if (isItemIcon && !Source.IsAlive()) Source = Transform.Parent?.Find("image_icon")?.Object;
    }

    /// <summary>Returns true when the toggle of this object is in the given state, "True" or "False".</summary>
    bool IsToggleInState(string condition)
    {
        var state = Get<CanvasToggle>()?.IsOn ?? Get<ToggleButton>()?.value;
        return state is { } isOn && condition.Equals(isOn ? "True" : "False", StringComparison.OrdinalIgnoreCase);
    }

    static void Play(string? path)
    {
        if (!string.IsNullOrEmpty(path)) AudioManager.Instance?.PlayOneShot(path);
    }
}
