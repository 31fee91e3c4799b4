namespace Trelm.UI;

/// <summary>
/// Cuts a markup into texts and tags: <c>&lt;name|parameter=value&gt;</c>. It tells what it finds to whoever derives from it, and must not be started anew from there.
/// </summary>
public class RichSyntaxParser
{
    /// <summary>Its one parameter is an address, in which separators are ordinary letters.</summary>
    const string UrlName = "url";

    const string Unexpected = "[RichSyntaxParser]Unexpected syntax char expected : ";

    char m_syntaxBeginChar = '<', m_syntaxEndChar = '>', m_syntaxSeparatorChar = '|', m_syntaxAssignChar = '=', m_syntaxTrimChar = ' ';

    /// <summary>Gets the elements; known only while it is parsed.</summary>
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

    /// <summary>The end of the name or value that begins at an index.</summary>
    public virtual int ParseIdentity(string config, int startIndex, bool isUrl)
    {
        var end = startIndex;
        while (end < config.Length && !IsSyntaxChar(config[end], isUrl)) end++;
        return end;
    }

    /// <summary>Reads a tag; gives the index behind it, or -1 when it is faulty.</summary>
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

    /// <summary>Reads a run of text; gives the index behind it, or -1 where none stands.</summary>
    public virtual int ParseText(string config, int startIndex)
    {
        var end = ParseIdentity(config, startIndex, isUrl: false);
        if (end == startIndex) return Fail($"[RichSyntaxParser]Unexpected text at index {startIndex}");
        OnText(config[startIndex..end]);
        return end;
    }

    /// <summary>Reads from an index to the end; false after a mistake, which the log explains.</summary>
    public virtual bool Parse(string config, int startIndex)
    {
        var at = startIndex;
        while (at >= 0 && at < config.Length) at = IsSyntaxChar(config[at], isUrl: false) ? ParseSyntax(config, at) : ParseText(config, at);
        return at >= 0;
    }

    /// <summary>Puts the elements of a markup into a rich text, in place of those it had.</summary>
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
