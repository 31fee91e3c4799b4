using System.Text.RegularExpressions;

namespace Trelm.Foundation;

/// <summary>A log entry as one coloured text: <c>[Error] : [ff0000]what happened[-]</c>.</summary>
public static partial class LogText
{
    /// <summary>The length of the tag before a message that brings its own colour, and of the one behind it.</summary>
    const int OpeningTag = 17, ClosingTag = 8;

    const string EndMark = "[-]";

    [GeneratedRegex(@"^<color=#[0-9A-Fa-f]{8}>.+</color>\z", RegexOptions.Singleline)]
    private static partial Regex Wrapped { get; }

    [GeneratedRegex(@"\[([0-9A-Fa-f]{6}|[0-9A-Fa-f]{8})\]")]
    private static partial Regex ColorMark { get; }

    public static string FormatLog(string msg, LogKind type)
    {
        var color = type switch
        {
            LogKind.Error => "ff0000",
            LogKind.Assert => "800000",
            LogKind.Warning => "FFA500",
            LogKind.Exception => "EE82EE",
            _ => "ffffff",
        };
        if (Wrapped.IsMatch(msg)) (color, msg) = (msg[8..16], msg[OpeningTag..^ClosingTag]);
        return $"[{NameOf(type)}] : [{color}]{msg}{EndMark}".Replace("[C]:", "---> ", StringComparison.Ordinal);
    }

    /// <summary>One entry without its marks, and its colour.</summary>
    public static (string Text, Color Color) Read(string entry) => (Strip(entry).TrimEnd('\n'), ColorOf(entry) ?? Color.White);

    /// <summary>Adds the lines of several entries, each in the colour of its entry.</summary>
    public static void ReadLines(string text, List<(string Text, Color Color)> lines)
    {
        var color = Color.White;
        foreach (var line in text.Split('\n'))
        {
            color = ColorOf(line) ?? color;
            if (Strip(line) is { Length: > 0 } bare) lines.Add((bare, color));
            if (line.Contains(EndMark, StringComparison.Ordinal)) color = Color.White;
        }
    }

    static string Strip(string text) => ColorMark.Replace(text, "").Replace(EndMark, "", StringComparison.Ordinal);

    static Color? ColorOf(string text) =>
        ColorMark.Match(text) is { Success: true, Groups: var groups } ? MiscUtil.HexToColor(groups[1].Value, groups[1].Length == 8) : null;

    static string NameOf(LogKind type) => type == LogKind.Info ? "Log" : type.ToString();
}
