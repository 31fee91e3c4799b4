using System.Globalization;
using System.Text.RegularExpressions;

namespace Trelm.Shell;

/// <summary>Finds emoji in texts, each sequence that shows as one picture as one.</summary>
static partial class Emoji
{
    /// <summary>Made on first use: few texts of a session are chat.</summary>
    static readonly Lazy<Regex> pattern = new(static () =>
    {
        using var file = new StreamReader(typeof(Emoji).Assembly.GetManifestResourceStream("Emoji.pattern")!);
        return new(file.ReadToEnd(), RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant);
    });

    /// <param name="replacement">Where $0 stands for the emoji, and $$ for a dollar sign.</param>
    public static string Replace(string text, string replacement) => pattern.Value.Replace(text, replacement);

    /// <summary>Writes the characters that a JSON text gives by their numbers, as most writers do with emoji. What JSON must escape stays so.</summary>
    public static string Unescape(string json) => EscapePattern.Replace(json, static escape =>
        escape.Groups[1] is { Success: true, ValueSpan: var digits } && int.Parse(digits, NumberStyles.AllowHexSpecifier) is > 0x7F and var code ? $"{(char)code}" : escape.Value);

    /// <summary>Takes every escape, so that the second of two backslashes begins none.</summary>
    [GeneratedRegex(@"\\(?:u([0-9A-Fa-f]{4})|.)")] private static partial Regex EscapePattern { get; }
}
