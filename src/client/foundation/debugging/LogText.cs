using System.Text.RegularExpressions;

namespace Trelm.Foundation;

/// <summary>A log entry as one coloured text: <c>[Error] : [ff0000]what happened[-]</c>.</summary>
public static partial class LogText
{
    /// <summary>The length of the tag before a message that brings its own colour, and of the one behind it.</summary>
    const int OpeningTag = 17, ClosingTag = 8;

    [GeneratedRegex("^<color=#[0-9A-Fa-f]{8}>.*</color>$", RegexOptions.Singleline)]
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
        return $"[{NameOf(type)}] : [{color}]{msg}[-]".Replace("[C]:", "---> ", StringComparison.Ordinal);
    }

    /// <summary>Takes the marks out of a text, and gives the first colour that they name.</summary>
    public static (string Text, Color Color) Read(string text)
    {
        var mark = ColorMark.Match(text);
        if (!mark.Success) return (text, Color.White);
        var digits = mark.Groups[1].Value;
        return (ColorMark.Replace(text, "").Replace("[-]", "", StringComparison.Ordinal), MiscUtil.HexToColor(digits, digits.Length == 8));
    }

    static string NameOf(LogKind type) => type == LogKind.Info ? "Log" : type.ToString();
}
