using System.Globalization;
using System.Text;

namespace Trelm.Tools;

/// <summary>
/// Writes texts, names and values as Lua source code. Whatever the designers have typed remains data: it can neither end its string early
/// nor run as code.
/// </summary>
static class LuaSource
{
    /// <summary>The characters that Lua ignores around a name.</summary>
    const string Blanks = " \t\v\f";

    static readonly HashSet<string> reserved =
    [
        "and", "break", "do", "else", "elseif", "end", "false", "for", "function", "goto", "if", "in",
        "local", "nil", "not", "or", "repeat", "return", "then", "true", "until", "while",
    ];

    /// <summary>
    /// Appends a text in quotes. Designers write escape sequences such as \n themselves, and these are kept. Only a quote that would end
    /// the text, and a backslash that does not start an escape sequence, get a backslash in front.
    /// </summary>
    public static StringBuilder AppendQuoted(this StringBuilder to, ReadOnlySpan<char> text, char quote)
    {
        to.Append(quote);
        for (var at = text.IndexOfAny(quote, '\\'); at >= 0; at = text.IndexOfAny(quote, '\\'))
        {
            to.Append(text[..at]);
            text = text[at..];
            // The rest of the text begins with a quote or a backslash now.
            var escapeLength = EscapeLength(text);
            if (escapeLength == 0) to.Append('\\');
            var length = Math.Max(escapeLength, 1);
            to.Append(text[..length]);
            text = text[length..];
        }
        return to.Append(text).Append(quote);
    }

    /// <summary>
    /// Returns a name as a key in a Lua table. A text that is not a valid Lua name is put in quotes and brackets, for example
    /// <c>["2nd"]</c>.
    /// </summary>
    public static string Field(string name) =>
        IsName(name.AsSpan().Trim(Blanks)) ? name : new StringBuilder("[").AppendQuoted(name, '"').Append(']').ToString();

    /// <summary>
    /// Appends a boolean, a number, or a text in double quotes. Returns false when the text is not a valid value of this kind.
    /// </summary>
    /// <param name="kind">"bool", "int", "uint", "float" or "string".</param>
    public static bool TryAppend(this StringBuilder to, string kind, ReadOnlySpan<char> text)
    {
        switch (kind)
        {
            case "string":
                to.AppendQuoted(text, '"');
                return true;
            case "bool":
                var luaWord = ToLuaBoolean(text);
                if (luaWord is null) return false;
                to.Append(luaWord);
                return true;
            default:
                if (!IsNumber(kind, text)) return false;
                to.Append(text);
                return true;
        }
    }

    /// <summary>
    /// Returns the length of the escape sequence at the start of a text, or 0 when there is none. After the backslash comes a letter, a
    /// quote, another backslash, or a character code from 0 to 255.
    /// </summary>
    static int EscapeLength(ReadOnlySpan<char> text)
    {
        if (text[0] != '\\' || text.Length == 1) return 0;
        if ("abfnrtv\\\"'".Contains(text[1])) return 2;
        var end = 1;
        while (end < text.Length && end <= 3 && char.IsAsciiDigit(text[end])) end++;
        return byte.TryParse(text[1..end], CultureInfo.InvariantCulture, out _) ? end : 0;
    }

    /// <summary>Returns "true" or "false" for a boolean that the designers can write in several ways, or null for any other text.</summary>
    static string? ToLuaBoolean(ReadOnlySpan<char> text)
    {
        if (text.IsEmpty || text is "0" || Is(text, "false") || Is(text, "no")) return "false";
        return text is "1" || Is(text, "true") || Is(text, "yes") ? "true" : null;

        static bool Is(ReadOnlySpan<char> text, string word) => text.Equals(word, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Returns true when the text is a number that Lua can read as well. The .NET parser also accepts a plus sign, infinite numbers and
    /// trailing zero bytes, which are not valid in Lua.
    /// </summary>
    static bool IsNumber(string kind, ReadOnlySpan<char> text)
    {
        if (text.TrimStart().StartsWith("+") || text.Contains('\0')) return false;
        return kind switch
        {
            "int" => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out _),
            "uint" => uint.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out _),
            _ => float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number),
        };
    }

    /// <summary>
    /// Returns true if a text can be used as a name in Lua. LuaJIT, which runs the scripts, also allows characters beyond ASCII in names.
    /// </summary>
    static bool IsName(ReadOnlySpan<char> text)
    {
        if (text.IsEmpty || char.IsAsciiDigit(text[0]) || reserved.Contains(text.ToString())) return false;
        foreach (var character in text)
        {
            var isAllowed = char.IsAsciiLetterOrDigit(character) || character == '_' || !char.IsAscii(character);
            if (!isAllowed) return false;
        }
        return true;
    }
}
