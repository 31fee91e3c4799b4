using static Trelm.Content.GameDebugLog;

namespace Trelm.Content;

/// <summary>
/// Shows the log of <see cref="GameDebugLog"/> on the screen. Developers use this component to test how assets are loaded in the
/// background.
/// </summary>
public sealed class TestAssetBundleAsync : Component
{
    const float Width = 400f, VisibleHeight = 266f, BoxHeight = 600f, LineHeight = 24f, TitleWidth = 80f;

    /// <summary>Distance of the list from the right and the lower edge of the screen.</summary>
    const float Margin = 2f;

    static readonly Color background = new(0.3f, 0f, 0f, 0.5f);

    public Camera? camera;
    public LevelSetting[]? levelSettings;
    public AssetRequest? asyncOp;

    public void onComplete(AsyncOperation operation) => Clone((AssetRequest)operation);
    public void onComplete2(AsyncOperation operation) => Clone((AssetRequest)operation);

    /// <summary>Places the camera, and adds two lines to the log, so that there is something to see.</summary>
    protected override void OnStarted()
    {
        if (camera != null) camera!.Transform.LocalPosition = new(0f, 1f, -10f);
        AddLogCentent(Level.Normal, "HHHH");
        AddLogCentent(Level.Normal, "FFFFFFF");
    }

    /// <summary>Draws the lines of the log in a list that can be scrolled.</summary>
    protected override void OnGui()
    {
        if (levelSettings == null)
        {
            levelSettings =
            [
                new() { Title = "Normal: ", TitleColor = Color.White },
                new() { Title = "Warning: ", TitleColor = Color.Yellow },
                new() { Title = "Error: ", TitleColor = Color.Red },
                new() { Title = "Exception: ", TitleColor = Color.Red },
            ];
            logPos = Vector2.Zero;
            // The box continues below the list, so it also covers the margin at the lower edge of the screen.
            logRect = new(Screen.Width - Width - Margin, Screen.Height - VisibleHeight - Margin, Width, BoxHeight);
        }
        var previousContentColor = Gui.ContentColor;
        var previousBackgroundColor = Gui.BackgroundColor;
        Gui.BackgroundColor = background;
        Gui.Box(logRect);
        logPos = Gui.BeginScroll(logRect with { Height = VisibleHeight }, logPos, new(Width, logs.Count * LineHeight));
        var top = 0f;
        foreach (var log in logs)
        {
            var setting = levelSettings[(int)log.Level];
            Gui.ContentColor = setting.TitleColor;
            Gui.Label(new(0f, top, TitleWidth, LineHeight), setting.Title);
            Gui.ContentColor = Color.Green;
            Gui.Label(new(TitleWidth, top, Width - TitleWidth, LineHeight), log.Msg);
            top += LineHeight;
        }
        Gui.EndScroll();
        Gui.ContentColor = previousContentColor;
        Gui.BackgroundColor = previousBackgroundColor;
    }

    /// <summary>Creates a copy of the loaded template, and adds its name to the log.</summary>
    static void Clone(AssetRequest request)
    {
        AddLogCentent(Level.Normal, "xxx");
        if (request.Get<GameObject>() is { } template) AddLogCentent(Level.Normal, GameObject.Copy(template).Name);
    }
}
