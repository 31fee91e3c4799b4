using Trelm.Scripts;

namespace Trelm.UI;

/// <summary>The sounds of a button, a switch or an item's icon. Those of widgets tell of a click by name, the others to their listeners.</summary>
[Exposed]
public sealed class UIButtonSFX : Component
{
    public enum ButtonType { Button, Toggle, Tab, ItemIcon }

    /// <summary>A sound that comes along.</summary>
    [Exposed]
    public sealed class SFXWithCondition
    {
        /// <summary>"True" or "False", the state that a switch has changed to.</summary>
        public string Condition = "";
        public string EventPath = "";
    }

    /// <summary>The sound of a picture in an atlas, kept for scripts.</summary>
    [Exposed]
    public sealed class SFXInfo
    {
        public string atlas = "", sprite = "", path = "";

        public string? name => atlas.Length + sprite.Length == 0 ? null : $"{atlas}.{sprite}";
    }

    /// <summary>Empty for silence.</summary>
    public string EventPath = "";

    /// <summary>Played where the type has no sound of its own.</summary>
    public string ColorOverrideEventPath = "event:/UI/UI_button_unable";

    public ButtonType type;

    /// <summary>Scripts choose the sound of the item's icon.</summary>
    public bool LuaOverrided;

    /// <summary>The item's icon.</summary>
    public GameObject? Source;

    public List<SFXInfo> sprite2sfxTable = [];
    public List<SFXWithCondition> SFXList = [];

    /// <summary>The object's switch may hear of the same click after this, and sounds by what it has changed to.</summary>
    public void OnClick()
    {
        if (type == ButtonType.Toggle) After(0f, PlayOneShot);
        else PlayOneShot();
    }

    public void PlayOneShot()
    {
        var isSettled = type switch
        {
            ButtonType.Button or ButtonType.Toggle => true,
            ButtonType.ItemIcon => !LuaOverrided,  // an icon is silent by itself
            _ => false,
        };
        if (type is ButtonType.Button or ButtonType.Toggle) Play(EventPath);
        if (type != ButtonType.Tab)
        {
            foreach (var sound in SFXList)
            {
                if (type == ButtonType.Toggle && !IsMet(sound.Condition)) continue;
                isSettled = true;
                Play(sound.EventPath);
            }
        }
        if (!isSettled) Play(ColorOverrideEventPath);
    }

    protected override void OnStarted()
    {
        if (type == ButtonType.Toggle) Get<CanvasToggle>()?.Changed.Add(PlayOneShot);
        else if (type == ButtonType.Button || type == ButtonType.ItemIcon && LuaMgr.Running is not null) Get<CanvasButton>()?.Clicked.Add(PlayOneShot);
        if (type == ButtonType.ItemIcon && !Source.IsAlive()) Source = Transform.Parent?.Find("image_icon")?.Object;
    }

    bool IsMet(string condition)
    {
        var state = Get<CanvasToggle>()?.IsOn ?? Get<ToggleButton>()?.value;
        return state is { } isOn && condition.Equals(isOn ? "True" : "False", StringComparison.OrdinalIgnoreCase);
    }

    static void Play(string path)
    {
        if (path.Length > 0) AudioManager.Instance?.PlayOneShot(path);
    }
}
