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

    // The special characters of the markup. The trim character is removed at both ends of names and values.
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

    /// <summary>
    /// Returns true for the characters that end a name, a value or a text: the begin and end characters of a tag, the separator and the
    /// assignment character. A web address can contain the last two, so they do not end it.
    /// </summary>
    public virtual bool IsSyntaxChar(char c, bool isUrl)
    {
        if (IsSyntaxBeginChar(c) || IsSyntaxEndChar(c)) return true;
        return !isUrl && (IsSyntaxSeparatorChar(c) || IsSyntaxAssignChar(c));
    }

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
        var nameStart = startIndex + 1;
        // A single begin character at the end of the markup is ignored.
        if (nameStart == config.Length) return nameStart;

        var index = ParseIdentity(config, nameStart, isUrl: false);
        if (index == nameStart) return Fail($"[RichSyntaxParser]Unexpected syntax name at index {index}");
        var tag = new RichSyntaxData();
        tag.SetName(config[nameStart..index].Trim(m_syntaxTrimChar));
        // The parameter of a link is a web address, in which '|' and '=' do not end the value.
        var isUrl = config.AsSpan(nameStart, index - nameStart).SequenceEqual(UrlName);

        // Read the parameters, each of which has the form "|name=value", until the tag ends.
        while (true)
        {
            if (index == config.Length)
                return Fail($"{Unexpected}{m_syntaxEndChar} current is missing at the end of the config string ...");
            if (IsSyntaxEndChar(config[index]))
            {
                OnSyntax(tag);
                return index + 1;
            }
            if (!IsSyntaxSeparatorChar(config[index])) return Mismatch(m_syntaxSeparatorChar, config, index);

            var paramStart = index + 1;
            var paramEnd = ParseIdentity(config, paramStart, isUrl: false);
            if (paramEnd == paramStart) return Fail($"[RichSyntaxParser]Unexpected syntax param name at index {paramStart}");
            if (paramEnd == config.Length)
                return Fail($"{Unexpected}{m_syntaxAssignChar} current is missing at the end of config string ...");
            if (!IsSyntaxAssignChar(config[paramEnd])) return Mismatch(m_syntaxAssignChar, config, paramEnd);

            var valueStart = paramEnd + 1;
            index = ParseIdentity(config, valueStart, isUrl);
            if (index == valueStart) return Fail($"[RichSyntaxParser]Unexpected syntax param value at index {valueStart}");
            var paramName = config[paramStart..paramEnd].Trim(m_syntaxTrimChar);
            var paramValue = config[valueStart..index].Trim(m_syntaxTrimChar);
            tag.AddParam(paramName, paramValue);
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
        var index = startIndex;
        while (index >= 0 && index < config.Length)
        {
            var isTag = IsSyntaxChar(config[index], isUrl: false);
            index = isTag ? ParseSyntax(config, index) : ParseText(config, index);
        }
        return index >= 0;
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

    /// <summary>Prepares the parser for another markup.</summary>
    public virtual void Reset(int defaultFontSize, string defaultFontColor) => m_richText = null;

    /// <summary>Called before a markup is read.</summary>
    public virtual void OnParseBegin() { }

    /// <summary>Called for each tag.</summary>
    public virtual void OnSyntax(RichSyntaxData syntaxData) { }

    /// <summary>Called for each text between two tags.</summary>
    public virtual void OnText(string text) { }

    /// <summary>Called after a markup was read, even if it had a syntax error.</summary>
    public virtual void OnParseEnd() { }

    /// <summary>Logs that another character than the expected one was found, and returns -1.</summary>
    static int Mismatch(char expected, string config, int index) =>
        Fail($"{Unexpected}{expected} current : {config[index]} at index : {index}");

    /// <summary>Logs a syntax error and returns -1, the result of a parse method that failed.</summary>
    static int Fail(string message)
    {
        Log.Error(message);
        return -1;
    }
}
