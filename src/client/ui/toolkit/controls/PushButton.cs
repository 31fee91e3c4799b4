namespace Trelm.UI;

/// <summary>Clicks, and shows by colour and picture whether it is touched, pressed or switched off.</summary>
public sealed class PushButton : Component
{
    /// <summary>What changes its looks; the first widget of the object where none is set.</summary>
    public Widget? target;

    public Color normal = Color.White, hover = Color.White, pressed = new(0.72f, 0.72f, 0.72f), disabledColor = new(0.5f, 0.5f, 0.5f, 0.6f);

    /// <summary>Pictures for the states; an empty name keeps the normal one.</summary>
    public string pressedPicture = "", disabledPicture = "";

    public EventList onClick = new();

    string normalPicture = "", shownInstead = "";
    bool isPressed, isHovered;

    /// <summary>Switched off it hears nothing, and looks so.</summary>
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

    // one that begins switched off is never started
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

    void Show()
    {
        if (!target.IsAlive()) target = Object.GetBelow<Widget>(includeInactive: true);
        if (!target.IsAlive()) return;
        target.color = !Enabled ? disabledColor : isPressed ? pressed : isHovered ? hover : normal;
        if (target is not AtlasPicture picture) return;
        // whatever others have set since is the normal one now
        if (picture.spriteName != shownInstead) normalPicture = picture.spriteName;
        shownInstead = !Enabled ? disabledPicture : isPressed ? pressedPicture : "";
        picture.spriteName = shownInstead.Length > 0 ? shownInstead : normalPicture;
    }
}
