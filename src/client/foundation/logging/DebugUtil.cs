namespace Trelm.Foundation;

/// <summary>The log of the game: writes at four levels under a mask, and reports errors once each.</summary>
[Exposed]
public static partial class DebugUtil
{
    [Flags, Exposed]
    public enum LogLevel { None = 0, Info = 1, Debug = 2, Warning = 4, Error = 8, All = 15 }

    static readonly Color[] m_logColor = [new(0.8f, 0.8f, 0.8f, 0.8f), Color.White, new(1f, 235f / 255f, 4f / 255f), Color.Red];
    static readonly string?[] m_logColorStr = new string?[4];
    static LogLevel m_logLevel = LogLevel.All;
    static bool m_enableLog = true;

    static DebugUtil() => App.RunEnded += static () =>
    {
        (logLevel, enableLog) = (LogLevel.All, true);
        (playerId, serverId, AppVersion) = (0, 0, "");
        Log.Entry -= handler;
        m_logCache.Clear();
    };

    /// <summary>The levels that are written; the scripts read it as a setting of theirs.</summary>
    [NotExposed]
    public static LogLevel logLevel
    {
        get => m_logLevel;
        set
        {
            if (m_logLevel == value) return;
            m_logLevel = value;
            TellScripts("logLevel", (int)value);
        }
    }

    /// <summary>Mutes Info and Debug when off, never warnings and errors.</summary>
    public static bool enableLog
    {
        get => m_enableLog;
        set
        {
            if (m_enableLog == value) return;
            m_enableLog = value;
            TellScripts("enableLog", value);
        }
    }

    public static LogLevel GetLogLevel() => logLevel;
    public static void SetLogLevel(LogLevel level) => logLevel = level;

    [NotExposed]
    public static bool CheckLogLevel(LogLevel level) =>
        (level & m_logLevel) != 0 && (level > (LogLevel.Info | LogLevel.Debug) || m_enableLog);

    /// <param name="logColor">Kept for the callers' sake; the log shows each level in its own colour.</param>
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
        m_logColor[Slot(level)] = color;
        m_logColorStr[Slot(level)] = null;
    }

    /// <summary>The level's colour as "#RRGGBBAA".</summary>
    [NotExposed]
    public static string GetColorStr(LogLevel level) => m_logColorStr[Slot(level)] ??= "#" + MiscUtil.ColorToHexString(m_logColor[Slot(level)]);

    static int Slot(LogLevel level) => MathUtils.IndexPowerOf2((int)level) - 1;

    static string Format(object? message, string? trace) => $"->{message}\n{trace}";

    /// <summary>The scripts keep these settings too, in a table that only shows them.</summary>
    static void TellScripts<T>(string setting, T value)
    {
        using var settings = LuaState.Current?.Globals.GetTable("UserSettings");
        using var hidden = settings?.Metatable;
        using var values = hidden?.GetTable("_metaData");
        values?.RawSet(setting, value);
    }
}
