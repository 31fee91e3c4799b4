using System.Globalization;

namespace Trelm.UI;

/// <summary>
/// Turns the tags and texts of a markup into the elements of a rich text. Tags for styles, underlines and links apply to all elements up to
/// their end tag.
/// </summary>
public sealed class KivuRichSyntaxParser : RichSyntaxParser
{
    /// <summary>Name of the style for texts without a style tag.</summary>
    const string m_defaultStyleId = "default";

    /// <summary>Style of the next text: the template of its label, its font size and its colour.</summary>
    readonly RichSyntaxData m_currentFontStyle = new();

    /// <summary>The function that handles each tag, by the name of the tag.</summary>
    readonly Dictionary<string, Action<RichSyntaxData>> m_syntaxHandlers;

    int m_defaultFontSize = 36;
    string m_defaultFontColor = "FFFFFFFF";

    /// <summary>The address that a click on the next element opens, or null outside of a link.</summary>
    string? m_url;

    /// <summary>True when the next text is underlined.</summary>
    bool m_isUnderline;

    /// <summary>Assigns a function to each tag.</summary>
    public KivuRichSyntaxParser()
    {
        static void Ignore(RichSyntaxData tag) { }
        void Newline(RichSyntaxData tag) => Append(new KivuRichElementNewline());
        void Underline(RichSyntaxData tag) => m_isUnderline = true;
        void EndUnderline(RichSyntaxData tag) => m_isUnderline = false;
        m_syntaxHandlers = new()
        {
            ["size"] = SetSize,
            ["style"] = SetStyle,
            ["/style"] = _ => ResetStyle(),
            ["break"] = Newline,
            ["br"] = Newline,
            ["image"] = AppendImage,
            ["/image"] = Ignore,
            ["animimage"] = AppendAnimation,
            ["underline"] = Underline,
            ["u"] = Underline,
            ["/underline"] = EndUnderline,
            ["/u"] = EndUnderline,
            ["url"] = tag => m_url = tag.GetParam("value"),
            ["/url"] = _ => m_url = null,
            ["button"] = AppendButton,
            ["/button"] = Ignore,
        };
    }

    /// <summary>Returns the style in which the next text is shown.</summary>
    public RichSyntaxData GetFontStyle() => m_currentFontStyle;

    /// <summary>Sets the font for text without tags, and closes all tags that the previous text has left open.</summary>
    public override void Reset(int defaultFontSize, string defaultFontColor)
    {
        base.Reset(defaultFontSize, defaultFontColor);
        m_defaultFontSize = defaultFontSize;
        m_defaultFontColor = defaultFontColor;
        ResetStyle();
        m_isUnderline = false;
        m_url = null;
    }

    public override void OnSyntax(RichSyntaxData syntaxData)
    {
        if (syntaxData?.GetName() is not { } name) return;
        if (m_syntaxHandlers.TryGetValue(name, out var handle)) handle(syntaxData);
        else Log.Error("[KivuRichSyntaxParser]Can not handle syntax : " + name);
    }

    public override void OnText(string text)
    {
        if (text.Length > 0) Append(CreateTextElement(text, m_currentFontStyle, m_isUnderline, m_url));
    }

    public RichElement CreateTextElement(string text, RichSyntaxData style, bool underline, string? url)
    {
        var clickHandler = CreateLinkHandler(url);
        return underline ? new KivuRichElementTextUnderline(text, style, clickHandler) : new KivuRichElementText(text, style, clickHandler);
    }

    public RichElement CreateImageElement(RichSyntaxData tag, string? url) => new KivuRichElementImage(tag, CreateLinkHandler(url));

    public RichElement CreateImageSizeableElement(RichSyntaxData tag, string? url, Vector2 size) =>
        new KivuRichElementImageSizeable(tag, CreateLinkHandler(url), size);

    public RichElement CreateAnimImageElement(RichSyntaxData tag, string? url, uint count, float fps) =>
        new KivuRichElementAnimationImage(tag, CreateLinkHandler(url), count, fps);

    public RichElement CreateButtonElement(RichSyntaxData tag) => new KivuRichElementButton(tag, CreateButtonHandler(tag));
    public RichElement CreateButtonSizeableElement(RichSyntaxData tag) => new KivuRichElementButtonSizeable(tag, CreateButtonHandler(tag));

    /// <summary>Returns a click handler that opens a web address, or null when there is no address.</summary>
    static Action? CreateLinkHandler(string? url) => string.IsNullOrEmpty(url) ? null : () => RichTextUtil.OpenURL(url);

    /// <summary>Returns a click handler that calls the script function of a button tag, or null when the tag has none.</summary>
    static Action? CreateButtonHandler(RichSyntaxData tag)
    {
        if (string.IsNullOrEmpty(tag.GetParam("func"))) return null;
        return () => RichTextUtil.CallFunc(tag.GetParam("func"));
    }

    /// <summary>Adds an element to the rich text that is being parsed.</summary>
    void Append(RichElement element)
    {
        if (m_richText.IsAlive()) m_richText.AddRichElement(element);
    }

    void AppendImage(RichSyntaxData tag)
    {
        var hasSize = tag.HasParam("size");
        Append(hasSize ? CreateImageSizeableElement(tag, m_url, tag.GetParamVector2("size")) : CreateImageElement(tag, m_url));
    }

    void AppendAnimation(RichSyntaxData tag)
    {
        var count = tag.GetParamUInt("count", 0);
        var framesPerSecond = tag.GetParamFloat("fps", 30f);
        Append(CreateAnimImageElement(tag, m_url, count, framesPerSecond));
    }

    void AppendButton(RichSyntaxData tag)
    {
        var hasSize = tag.HasParam("size");
        Append(hasSize ? CreateButtonSizeableElement(tag) : CreateButtonElement(tag));
    }

    /// <summary>Handles the size tag: its width is the maximum width of the lines, and its height the gap between them.</summary>
    void SetSize(RichSyntaxData tag)
    {
        if (!m_richText.IsAlive()) return;
        m_richText.SetTextWidth(tag.GetParamFloat("width", 0f));
        m_richText.SetVerticalSpace(tag.GetParamFloat("height", 0f));
    }

    /// <summary>Handles a style tag: its parameters replace those of the current style, and the others stay.</summary>
    void SetStyle(RichSyntaxData tag) => tag.CopyAllParams(m_currentFontStyle);

    /// <summary>Returns to the default style. Styles cannot be nested, so each end tag of a style has this effect.</summary>
    void ResetStyle()
    {
        m_currentFontStyle.ClearParams();
        m_currentFontStyle.AddParam("value", m_defaultStyleId);
        m_currentFontStyle.AddParam("fontSize", m_defaultFontSize.ToString(CultureInfo.InvariantCulture));
        m_currentFontStyle.AddParam("color", m_defaultFontColor);
    }
}
