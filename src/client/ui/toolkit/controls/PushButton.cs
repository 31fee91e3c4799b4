namespace Trelm.UI;

/// <summary>A button. Its colour and picture show whether the pointer is over it, and whether it is pressed or disabled.</summary>
public sealed class PushButton : Component
{
    /// <summary>
    /// The widget that shows the state of the button. If it is not set, the first widget on the object or below it is used.
    /// </summary>
    public Widget? target;

    public Color normal = Color.White, hover = Color.White, pressed = new(0.72f, 0.72f, 0.72f), disabledColor = new(0.5f, 0.5f, 0.5f, 0.6f);

    /// <summary>Names of the atlas pictures for a pressed and a disabled button. If a name is empty, the normal picture stays.</summary>
    public string pressedPicture = "", disabledPicture = "";

    public EventList onClick = new();

    /// <summary>Name of the picture that the button shows while it is neither pressed nor disabled.</summary>
    string normalPicture = "";

    /// <summary>
    /// Name of the picture for the pressed or disabled state, while it is shown. Empty while the normal picture is shown.
    /// </summary>
    string shownStatePicture = "";
    bool isPressed, isHovered;

    /// <summary>True when the button reacts to touches. When false, it shows the disabled colour and picture.</summary>
    [Exposed]
    public bool isEnabled
    {
        get => Enabled;
        set
        {
            Enabled = value;
            if (Get<BoxCollider>() is { } box) box.Enabled = value;
            Show();
        }
    }

    /// <summary>Shows the state of a button that is disabled from the beginning. OnStarted is not called for such a button.</summary>
    protected override void OnCreated()
    {
        if (!Enabled) Show();
    }

    protected override void OnStarted() => Show();

    protected override void OnDisabled()
    {
        isPressed = isHovered = false;
        Show();
    }

    void OnPress(bool down)
    {
        isPressed = down;
        Show();
    }

    void OnHover(bool over)
    {
        isHovered = over;
        Show();
    }

    void OnClick() => onClick.Invoke();

    /// <summary>Updates the colour and the picture to the state of the button.</summary>
    void Show()
    {
        if (!target.IsAlive()) target = Object.GetBelow<Widget>(includeInactive: true);
        if (!target.IsAlive()) return;
        target.color = StateColor();
        if (target is not AtlasPicture picture) return;
        // Other code may have set a new normal picture. Remember it, so that the button can show it again later.
        if (picture.spriteName != shownStatePicture) normalPicture = picture.spriteName;
        shownStatePicture = StatePicture();
        picture.spriteName = shownStatePicture.Length > 0 ? shownStatePicture : normalPicture;
    }

    Color StateColor()
    {
        if (!Enabled) return disabledColor;
        if (isPressed) return pressed;
        return isHovered ? hover : normal;
    }

    string StatePicture()
    {
        if (!Enabled) return disabledPicture;
        return isPressed ? pressedPicture : "";
    }
}
