using System.Diagnostics.CodeAnalysis;

namespace Trelm.Shell;

/// <summary>Addresses and keys of external services for this build, loaded from "Services.json" in the package.</summary>
public sealed class ServiceSettings
{
    /// <summary>True to behave as on a phone: the player accepts terms and logs in through the platform's library.</summary>
    public bool DeviceBuild;

    /// <summary>Address of the push service, or empty when it runs on the content server.</summary>
    public string PushUrl = "";
    public string PushAppKey = "";

    /// <summary>
    /// Password for the push service. Each installation contains it in readable form, because the client itself calls the service. Anyone
    /// who finds it can send notifications to all players.
    /// </summary>
    public string PushMasterSecret = "";

    public string CrashReportingId = "";

    /// <summary>For each event name, the token by which the attribution service knows the event.</summary>
    public Dictionary<string, string> EventTokens = [];

    static ServiceSettings() => App.RunEnded += static () => Current = null;

    /// <summary>The settings of this build, loaded on first use. Setting null loads them again.</summary>
    [AllowNull]
    public static ServiceSettings Current
    {
        get => field ??= BuiltIn.Load<TextAsset>("Services") is { } file ? Json.Read<ServiceSettings>(file.Text) : new();
        set;
    }
}
