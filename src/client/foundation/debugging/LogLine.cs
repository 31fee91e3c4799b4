using System.Text.RegularExpressions;

namespace Trelm.Foundation;

/// <summary>
/// A log entry as the console shows it, such as "[Error] : what happened". Its colour depends on the kind of the entry, unless the message
/// contains a colour.
/// </summary>
public readonly partial record struct LogLine(string Text, Color Color)
{
    [GeneratedRegex(@"^<color=#([0-9A-Fa-f]{8})>(.+)</color>\z", RegexOptions.Singleline)]
    private static partial Regex Wrapped { get; }

    public static LogLine FormatLog(string msg, LogKind type)
    {
        var color = MiscUtil.HexToColor(type switch
        {
            LogKind.Error => 0xFF0000,
            LogKind.Assert => 0x800000,
            LogKind.Warning => 0xFFA500,
            LogKind.Exception => 0xEE82EE,
            _ => 0xFFFFFF,
        }, hasAlpha: false);
        if (Wrapped.Match(msg) is { Success: true, Groups: var parts }) (color, msg) = (MiscUtil.HexToColor(parts[1].Value, hasAlpha: true), parts[2].Value);
        var name = type == LogKind.Info ? "Log" : type.ToString();
        return new($"[{name}] : {msg}".Replace("[C]:", "---> ", StringComparison.Ordinal), color);
    }
}
