namespace Trelm.UI;

/// <summary>
/// Holds what all rich texts share: the parser for their markup, and the manager that creates the objects of their pieces.
/// </summary>
public static class RichTextManager
{
    public enum Mode
    {
        /// <summary>The UI system of the engine itself, which rich texts do not support.</summary>
        Quarn,

        /// <summary>Rich texts are made of the widget toolkit's labels and images.</summary>
        Kivu,

        /// <summary>The caller provides the parser, the object manager and the proxies.</summary>
        Custom,

        /// <summary>No mode has been chosen yet. The first rich text does this by calling <see cref="Init"/>.</summary>
        None,
    }

    static readonly RichElementProxyManager s_proxyManager = new();
    static Mode s_mode = Mode.None;

    /// <summary>Creates the objects that show the pieces of rich texts.</summary>
    static IGameObjectManager? s_gameObjectManager;
    static RichSyntaxParser? s_richSyntaxParser;

    /// <summary>True when <see cref="Init"/> was called in this run of the game.</summary>
    static bool s_isInit;

    static RichTextManager() => App.RunEnded += static () =>
    {
        Release();
        s_isInit = false;
    };

    /// <summary>Sets the mode of all rich texts. Only the first call in a run of the game has an effect.</summary>
    public static void Init(
        Mode mode, Action<RichElementProxyManager>? customInit, IGameObjectManager? gameObjectManager, RichSyntaxParser? richSyntaxParser)
    {
        if (s_isInit) return;
        Release();
        if (mode == Mode.Custom) InitCustom(customInit, gameObjectManager, richSyntaxParser);
        else if (mode == Mode.Kivu) InitKivu();
        s_isInit = true;
    }

    /// <summary>Makes rich texts use labels and images of the widget toolkit.</summary>
    public static void InitKivu()
    {
        s_mode = Mode.Kivu;
        s_proxyManager.ClearProxies();
        s_gameObjectManager = KivuGameObjectManager.Instance;
        s_richSyntaxParser = new KivuRichSyntaxParser();
    }

    /// <summary>
    /// Makes rich texts use the parser, the object manager and the proxies of the caller, who registers the proxies in customInit.
    /// </summary>
    public static void InitCustom(
        Action<RichElementProxyManager>? customInit, IGameObjectManager? gameObjectManager, RichSyntaxParser? richSyntaxParser)
    {
        s_mode = Mode.Custom;
        customInit?.Invoke(s_proxyManager);
        s_gameObjectManager = gameObjectManager;
        s_richSyntaxParser = richSyntaxParser;
    }

    /// <summary>Removes the mode and its proxies. Called before a mode is set, and when a run of the game has ended.</summary>
    public static void Release()
    {
        s_proxyManager.ClearProxies();
        s_mode = Mode.None;
    }

    public static Mode GetMode() => s_mode;

    /// <summary>
    /// Returns the manager that creates the objects of rich texts. In <see cref="Mode.Kivu"/> this is a component, which is created again
    /// after it was destroyed.
    /// </summary>
    public static IGameObjectManager? GetGameObjectManager()
    {
        if (s_mode == Mode.Kivu && !s_gameObjectManager.IsAlive()) s_gameObjectManager = KivuGameObjectManager.Instance;
        return s_gameObjectManager;
    }

    public static void SetGameObjectManager(IGameObjectManager? manager) => s_gameObjectManager = manager;
    public static RichSyntaxParser? GetRichSyntaxParser() => s_richSyntaxParser;
    public static void SetRichSyntaxParser(RichSyntaxParser? parser) => s_richSyntaxParser = parser;

    /// <summary>Returns the proxy that creates, measures and removes the objects for this class of elements.</summary>
    public static RichElementProxy GetOrCreateProxy(RichElement element) => s_proxyManager.GetOrCreateProxy(element);

    /// <summary>Replaces the elements of a rich text by those of a markup. Returns false when the markup has a syntax error.</summary>
    public static bool ParseRichSyntax(string text, RichText richText, int defaultFontSize, string defaultFontColor) =>
        s_richSyntaxParser is { } parser && parser.Parse(text, richText, defaultFontSize, defaultFontColor);
}
