using System.Text.RegularExpressions;

namespace Trelm.Foundation;

/// <summary>
/// A log entry as the console shows it, such as "[Error] : what happened". Its colour depends on the kind of the entry, unless the message
/// contains a colour.
/// </summary>
public readonly partial record struct LogLine(string Text, Color Color)
{
    /// <summary>Matches a message that is completely enclosed in a colour tag, and captures the colour and the text.</summary>
    [GeneratedRegex(@"^<color=#([0-9A-Fa-f]{8})>(.+)</color>\z", RegexOptions.Singleline)]
    private static partial Regex ColorTag { get; }

    /// <summary>Creates the line for a log entry. A colour tag around the message is removed and sets the colour of the line.</summary>
    public static LogLine FormatLog(string msg, LogKind type)
    {
        // Red, dark red, orange, violet and white.
        var color = MiscUtil.HexToColor(type switch
        {
            LogKind.Error => 0xFF0000,
            LogKind.Assert => 0x800000,
            LogKind.Warning => 0xFFA500,
            LogKind.Exception => 0xEE82EE,
            _ => 0xFFFFFF,
        }, hasAlpha: false);
        var colorTag = ColorTag.Match(msg);
        if (colorTag.Success)
        {
            color = MiscUtil.HexToColor(colorTag.Groups[1].Value, hasAlpha: true);
            msg = colorTag.Groups[2].Value;
        }
        var name = type == LogKind.Info ? "Log" : type.ToString();
        // In the stack traces of scripts, "[C]:" marks a function that is not written in Lua. Show an arrow instead.
        return new($"[{name}] : {msg}".Replace("[C]:", "---> ", StringComparison.Ordinal), color);
    }
}
