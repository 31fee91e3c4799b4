using System.Diagnostics.CodeAnalysis;

namespace Trelm.Shell;

/// <summary>How this build reaches the services around the game. The package holds them as "Services.json".</summary>
public sealed class ServiceSettings
{
    /// <summary>Plays as a phone does: asks for the terms, and logs in through the platform.</summary>
    public bool DeviceBuild;

    /// <summary>Address of the push service; that of the content server when empty.</summary>
    public string PushUrl = "";
    public string PushAppKey = "";

    /// <summary>Lies readable in every installation, as the client itself speaks to the push service: whoever finds it can send notifications to all players.</summary>
    public string PushMasterSecret = "";

    public string CrashReportingId = "";

    /// <summary>What the attribution service calls each event.</summary>
    public Dictionary<string, string> EventTokens = [];

    static ServiceSettings() => App.RunEnded += static () => Current = null;

    [AllowNull]
    public static ServiceSettings Current
    {
        get => field ??= BuiltIn.Load<TextAsset>("Services") is { } file ? Json.Read<ServiceSettings>(file.Text) : new();
        set;
    }
}
