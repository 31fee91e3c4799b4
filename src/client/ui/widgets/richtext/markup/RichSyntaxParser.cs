namespace Trelm.UI;

/// <summary>
/// Splits a markup into texts and tags of the form <c>&lt;name|parameter=value&gt;</c>. Derived classes receive them through
/// <see cref="OnText"/> and <see cref="OnSyntax"/>, and must not start another parse with the same parser from there.
/// </summary>
public class RichSyntaxParser
{
    /// <summary>
    /// Name of the tag for links. The parameter of this tag is a web address, in which '|' and '=' are ordinary characters.
    /// </summary>
    const string UrlName = "url";

    const string Unexpected = "[RichSyntaxParser]Unexpected syntax char expected : ";

    char m_syntaxBeginChar = '<', m_syntaxEndChar = '>', m_syntaxSeparatorChar = '|', m_syntaxAssignChar = '=', m_syntaxTrimChar = ' ';

    /// <summary>The rich text that receives the elements, or null when no markup is being parsed.</summary>
    protected RichText? m_richText;

    public virtual char GetSyntaxBeginChar() => m_syntaxBeginChar;
    public virtual void SetSyntaxBeginChar(char c) => m_syntaxBeginChar = c;
    public virtual bool IsSyntaxBeginChar(char c) => c == m_syntaxBeginChar;
    public virtual char GetSyntaxEndChar() => m_syntaxEndChar;
    public virtual void SetSyntaxEndChar(char c) => m_syntaxEndChar = c;
    public virtual bool IsSyntaxEndChar(char c) => c == m_syntaxEndChar;
    public virtual char GetSyntaxSeparatorChar() => m_syntaxSeparatorChar;
    public virtual void SetSyntaxSeparatorChar(char c) => m_syntaxSeparatorChar = c;
    public virtual bool IsSyntaxSeparatorChar(char c) => c == m_syntaxSeparatorChar;
    public virtual char GetSyntaxAssignChar() => m_syntaxAssignChar;
    public virtual void SetSyntaxAssignChar(char c) => m_syntaxAssignChar = c;
    public virtual bool IsSyntaxAssignChar(char c) => c == m_syntaxAssignChar;
    public virtual char GetSyntaxTrimChar() => m_syntaxTrimChar;
    public virtual void SetSyntaxTrimChar(char c) => m_syntaxTrimChar = c;
    public virtual bool IsSyntaxTrimChar(char c) => c == m_syntaxTrimChar;

    public virtual bool IsSyntaxChar(char c, bool isUrl) =>
        IsSyntaxBeginChar(c) || IsSyntaxEndChar(c) || !isUrl && (IsSyntaxSeparatorChar(c) || IsSyntaxAssignChar(c));

    public virtual bool IsTextChar(char c, bool isUrl) => !IsSyntaxChar(c, isUrl);

    /// <summary>Returns the end of the name, value or text that begins at an index.</summary>
    public virtual int ParseIdentity(string config, int startIndex, bool isUrl)
    {
        var end = startIndex;
        while (end < config.Length && !IsSyntaxChar(config[end], isUrl)) end++;
        return end;
    }

    /// <summary>Reads a tag. Returns the index after the tag, or -1 when the tag has a syntax error.</summary>
    public virtual int ParseSyntax(string config, int startIndex)
    {
        if (!IsSyntaxBeginChar(config[startIndex])) return Mismatch(m_syntaxBeginChar, config, startIndex);
        var at = startIndex + 1;
        if (at == config.Length) return at;

        var end = ParseIdentity(config, at, isUrl: false);
        if (end == at) return Fail($"[RichSyntaxParser]Unexpected syntax name at index {end}");
        var tag = new RichSyntaxData();
        tag.SetName(config[at..end].Trim(m_syntaxTrimChar));
        var isUrl = config.AsSpan(at, end - at).SequenceEqual(UrlName);

        for (at = end; ;)
        {
            if (at == config.Length) return Fail($"{Unexpected}{m_syntaxEndChar} current is missing at the end of the config string ...");
            if (IsSyntaxEndChar(config[at]))
            {
                OnSyntax(tag);
                return at + 1;
            }
            if (!IsSyntaxSeparatorChar(config[at])) return Mismatch(m_syntaxSeparatorChar, config, at);
            var name = at + 1;
            at = ParseIdentity(config, name, isUrl: false);
            if (at == name) return Fail($"[RichSyntaxParser]Unexpected syntax param name at index {name}");
            if (at == config.Length) return Fail($"{Unexpected}{m_syntaxAssignChar} current is missing at the end of config string ...");
            if (!IsSyntaxAssignChar(config[at])) return Mismatch(m_syntaxAssignChar, config, at);
            var value = at + 1;
            at = ParseIdentity(config, value, isUrl);
            if (at == value) return Fail($"[RichSyntaxParser]Unexpected syntax param value at index {value}");
            tag.AddParam(config[name..(value - 1)].Trim(m_syntaxTrimChar), config[value..at].Trim(m_syntaxTrimChar));
        }
    }

    /// <summary>
    /// Reads the text up to the next tag. Returns the index after the text, or -1 when there is no text at the start index.
    /// </summary>
    public virtual int ParseText(string config, int startIndex)
    {
        var end = ParseIdentity(config, startIndex, isUrl: false);
        if (end == startIndex) return Fail($"[RichSyntaxParser]Unexpected text at index {startIndex}");
        OnText(config[startIndex..end]);
        return end;
    }

    /// <summary>Reads a markup from an index to the end. Returns false after a syntax error, which is written to the log.</summary>
    public virtual bool Parse(string config, int startIndex)
    {
        var at = startIndex;
        while (at >= 0 && at < config.Length) at = IsSyntaxChar(config[at], isUrl: false) ? ParseSyntax(config, at) : ParseText(config, at);
        return at >= 0;
    }

    /// <summary>Replaces the elements of a rich text by those of a markup. Returns false when the markup has a syntax error.</summary>
    public virtual bool Parse(string config, RichText? richText, int defaultFontSize, string defaultFontColor)
    {
        if (richText == null) return false;
        Reset(defaultFontSize, defaultFontColor);
        m_richText = richText;
        try
        {
            richText.ClearRichElements();
            OnParseBegin();
            var parsed = Parse(config, 0);
            OnParseEnd();
            return parsed;
        }
        finally { m_richText = null; }
    }

    public virtual void Reset(int defaultFontSize, string defaultFontColor) => m_richText = null;

    public virtual void OnParseBegin() { }
    public virtual void OnSyntax(RichSyntaxData syntaxData) { }
    public virtual void OnText(string text) { }
    public virtual void OnParseEnd() { }

    static int Mismatch(char expected, string config, int at) => Fail($"{Unexpected}{expected} current : {config[at]} at index : {at}");

    static int Fail(string message)
    {
        Log.Error(message);
        return -1;
    }
}
