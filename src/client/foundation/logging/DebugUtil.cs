namespace Trelm.Foundation;

/// <summary>
/// Writes the log of the game, in four levels that can be switched off. Also contains tools for developers: error reports, measurements,
/// and lines that are drawn in the world.
/// </summary>
[Exposed]
public static partial class DebugUtil
{
    /// <summary>The levels of log entries. Each is one bit, so that levels can be combined.</summary>
    [Flags, Exposed]
    public enum LogLevel { None = 0, Info = 1, Debug = 2, Warning = 4, Error = 8, All = 15 }

    static readonly Color[] m_logColor = [new(0.8f, 0.8f, 0.8f, 0.8f), Color.White, new(1f, 235f / 255f, 4f / 255f), Color.Red];

    /// <summary>Text forms of the colours in <see cref="m_logColor"/>, or null where the text is not created yet.</summary>
    static readonly string?[] m_logColorStr = new string?[4];
    static LogLevel m_logLevel = LogLevel.All;
    static bool m_enableLog = true;

    static DebugUtil() => App.RunEnded += static () =>
    {
        logLevel = LogLevel.All;
        enableLog = true;
        playerId = 0;
        serverId = 0;
        AppVersion = "";
        Log.Entry -= handler;
        m_logCache.Clear();
    };

    /// <summary>The levels that are written to the log. The scripts receive each change, as they have a setting for it too.</summary>
    [NotExposed]
    public static LogLevel logLevel
    {
        get => m_logLevel;
        set
        {
            if (m_logLevel == value) return;
            m_logLevel = value;
            SetScriptSetting("logLevel", (int)value);
        }
    }

    /// <summary>True when entries of the levels Info and Debug are written. Warnings and errors do not depend on this.</summary>
    public static bool enableLog
    {
        get => m_enableLog;
        set
        {
            if (m_enableLog == value) return;
            m_enableLog = value;
            SetScriptSetting("enableLog", value);
        }
    }

    public static LogLevel GetLogLevel() => logLevel;
    public static void SetLogLevel(LogLevel level) => logLevel = level;

    /// <summary>Returns true when entries of this level are written to the log.</summary>
    [NotExposed]
    public static bool CheckLogLevel(LogLevel level)
    {
        var isSwitchedOn = (level & m_logLevel) != 0;
        var isWarningOrError = level > (LogLevel.Info | LogLevel.Debug);
        return isSwitchedOn && (isWarningOrError || m_enableLog);
    }

    /// <param name="logColor">Has no effect, because the log shows each level in a colour of its own. Callers still pass it.</param>
    public static void LogI(object? strLog, string? logColor = null, string? strLogTrace = null)
    {
        if (CheckLogLevel(LogLevel.Info)) Log.Info(Format(strLog, strLogTrace));
    }

    /// <inheritdoc cref="LogI"/>
    public static void LogD(object? strLog, string? logColor = null, string? strLogTrace = null)
    {
        if (CheckLogLevel(LogLevel.Debug)) Log.Info(Format(strLog, strLogTrace));
    }

    /// <inheritdoc cref="LogI"/>
    public static void LogW(object? strLog, string? logColor = null, string? strLogTrace = null)
    {
        if (CheckLogLevel(LogLevel.Warning)) Log.Warning(Format(strLog, strLogTrace));
    }

    /// <inheritdoc cref="LogI"/>
    public static void LogE(object? strLog, string? logColor = null, string? strLogTrace = null)
    {
        if (CheckLogLevel(LogLevel.Error)) Log.Error(Format(strLog, strLogTrace));
    }

    [NotExposed]
    public static void SetLogColor(LogLevel level, Color color)
    {
        var index = ColorIndex(level);
        m_logColor[index] = color;
        m_logColorStr[index] = null;
    }

    /// <summary>Returns the colour of a level as "#RRGGBBAA".</summary>
    [NotExposed]
    public static string GetColorStr(LogLevel level)
    {
        var index = ColorIndex(level);
        return m_logColorStr[index] ??= "#" + MiscUtil.ColorToHexString(m_logColor[index]);
    }

    /// <summary>Converts a level, which is a single bit, to its index in the lists of colours.</summary>
    static int ColorIndex(LogLevel level) => MathUtils.IndexPowerOf2((int)level) - 1;

    /// <summary>Returns the text of a log entry, which starts with an arrow and ends with the stack trace.</summary>
    static string Format(object? message, string? trace) => $"->{message}\n{trace}";

    /// <summary>
    /// Stores a setting in the scripts' table UserSettings, if scripts are running. The values are in the field _metaData of the table's
    /// metatable.
    /// </summary>
    static void SetScriptSetting<T>(string setting, T value)
    {
        using var settings = LuaState.Current?.Globals.GetTable("UserSettings");
        using var metatable = settings?.Metatable;
        using var values = metatable?.GetTable("_metaData");
        values?.RawSet(setting, value);
    }
}
