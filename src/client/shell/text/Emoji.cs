using System.Text.RegularExpressions;

namespace Trelm.Shell;

/// <summary>Finds emoji in texts, each sequence that shows as one picture as one.</summary>
static class Emoji
{
    /// <summary>Made on first use: few texts of a session are chat.</summary>
    static readonly Lazy<Regex> pattern = new(static () =>
    {
        using var file = new StreamReader(typeof(Emoji).Assembly.GetManifestResourceStream("Emoji.pattern")!);
        return new(file.ReadToEnd(), RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant);
    });

    /// <param name="replacement">Where $0 stands for the emoji, and $$ for a dollar sign.</param>
    public static string Replace(string text, string replacement) => pattern.Value.Replace(text, replacement);
}
