using System.Globalization;
using System.Text.RegularExpressions;

namespace Trelm.Shell;

/// <summary>Replaces emoji in texts. A sequence of characters that is displayed as one emoji counts as one.</summary>
static partial class Emoji
{
    /// <summary>
    /// Matches an emoji, with all characters of which it consists. Created on first use, because only chat messages need it.
    /// </summary>
    static readonly Lazy<Regex> pattern = new(static () =>
    {
        using var file = new StreamReader(typeof(Emoji).Assembly.GetManifestResourceStream("Emoji.pattern")!);
        return new(file.ReadToEnd(), RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant);
    });

    /// <param name="replacement">Text to insert, in which $0 stands for the emoji and $$ for a dollar sign.</param>
    public static string Replace(string text, string replacement) => pattern.Value.Replace(text, replacement);

    /// <summary>
    /// Replaces numeric escapes in a JSON text, such as \u2764, by their characters, so that emoji can be found. Escapes of ASCII
    /// characters stay, because JSON may need them.
    /// </summary>
    public static string Unescape(string json) => EscapePattern.Replace(json, static escape =>
    {
        var digits = escape.Groups[1];
        if (!digits.Success) return escape.Value;
        var character = (char)int.Parse(digits.ValueSpan, NumberStyles.AllowHexSpecifier);
        return char.IsAscii(character) ? escape.Value : character.ToString();
    });

    /// <summary>
    /// Matches every escape, not only the numeric ones. Otherwise the second backslash in \\u2764 would be taken for the start of an
    /// escape.
    /// </summary>
    [GeneratedRegex(@"\\(?:u([0-9A-Fa-f]{4})|.)")] private static partial Regex EscapePattern { get; }
}
