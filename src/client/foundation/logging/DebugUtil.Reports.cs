namespace Trelm.Foundation;

public static partial class DebugUtil
{
    /// <summary>Number of different errors after which the list of reported errors is emptied.</summary>
    const int MaxRememberedErrors = 1000;

    /// <summary>Texts of the errors that were already reported.</summary>
    static readonly HashSet<string> m_logCache = [];
    static readonly Action<string, string, LogKind> handler = OnHandleLogMessageReceived;

    /// <summary>ID of the player, which is added to each report.</summary>
    [NotExposed] public static int playerId { get; set; }

    /// <summary>ID of the player's server, which is added to each report.</summary>
    [NotExposed] public static int serverId { get; set; }

    public static void SetPlayerId(int id) => playerId = id;
    public static void SetServerId(int id) => serverId = id;

    /// <summary>Version of the application, which is added to each report.</summary>
    [NotExposed] public static string AppVersion { get; set; } = "";

    /// <summary>Returns a text with the IDs of the player and the server, which is added to each report.</summary>
    [NotExposed] public static string GetPlayerInfo() => $"uid:{playerId},serverid:{serverId}";

    /// <summary>
    /// Sends an event with two texts to the maker of the game. The version and the IDs of the player and the server are added.
    /// </summary>
    [NotExposed]
    public static void DoReportToMovrin(string name, string msg1, string msg2) =>
        IEventLog.Current.Report(name, AppVersion, GetPlayerInfo(), DateTime.Now.ToString(), msg1, msg2);

    public static void ReportGameEvent(string eventType, string? message) => DoReportToMovrin("[GameEvent]", eventType, message ?? "");

    /// <summary>Reports an error to the maker of the game. If the same text comes again, it is not reported a second time.</summary>
    [NotExposed]
    public static void ReportGameError(string strLog, string strLogTrace)
    {
        if (!m_logCache.Add(strLog)) return;
        DoReportToMovrin("[GameError]", strLog, strLogTrace);
        if (m_logCache.Count <= MaxRememberedErrors) return;
        m_logCache.Clear();
        m_logCache.Add(strLog);
    }

    /// <summary>Starts to report the errors that are written to the engine's log. Further calls have no effect.</summary>
    [NotExposed]
    public static void HandleLogMessageReceived()
    {
        Log.Entry -= handler;
        Log.Entry += handler;
    }

    /// <summary>Reports a log entry if it is an error or a failed assertion.</summary>
    [NotExposed]
    public static void OnHandleLogMessageReceived(string logString, string stackTrace, LogKind type)
    {
        if (type is LogKind.Error or LogKind.Assert) ReportGameError(logString, stackTrace);
    }
}
