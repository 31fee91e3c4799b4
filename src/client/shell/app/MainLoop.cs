using System.Diagnostics.CodeAnalysis;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>The root component of the application: starts it, updates its services in every frame, and restarts it.</summary>
public sealed partial class MainLoop : Component
{
    /// <summary>
    /// Seconds of game time between <see cref="RestartGame"/>, which clears the old game, and <see cref="DoRestartGame"/>, which starts the
    /// new one.
    /// </summary>
    const float RestartDelay = 0.2f;

    /// <summary>Delays shorter than this many seconds run their action immediately.</summary>
    const float LeastDelay = 0.01f;

    /// <summary>A script function that is called when the content update has finished.</summary>
    [Exposed] public delegate void OnHotFixFinish();

    /// <summary>True from the start of the program, or of a restart, until the new scripts run.</summary>
    bool isStarting = true;

    /// <summary>
    /// True after <see cref="RestartGame"/> has begun to clear the old game, until <see cref="DoRestartGame"/> starts the new one.
    /// </summary>
    bool m_isRestartGame;

    /// <summary>True while the player is away and the scripts have scheduled their reminders.</summary>
    bool localNotificationSent;

    /// <summary>Game time at which the last restart was requested.</summary>
    float m_restartGameTime;

    [Exposed] public static MainLoop? Instance { get; internal set; }

    /// <summary>The services of the client, such as the network connection and the scripts, and the units on the map.</summary>
    [Exposed] public EntityAdmin LiveEntityAdmin { get; private set; } = null!;

    /// <summary>Passes work to the thread that animates the figures.</summary>
    [Exposed] public InstancedThread m_instancedThread { get; } = new();

    [Exposed] public DebugSettings MyDebugSettings { get; } = DebugSettings.Current;

    /// <summary>The account's id, or empty before the login.</summary>
    [Exposed, AllowNull] public string appUid { get; set => field = value ?? ""; } = "";

    /// <summary>The account's login token, or empty before the login. It is a credential and must not be logged.</summary>
    [Exposed, AllowNull] public string appToken { get; set => field = value ?? ""; } = "";

    /// <summary>The version as the launch panels show it.</summary>
    [Exposed, AllowNull] public string version { get; set => field = value ?? ""; } = "";

    /// <summary>The version that error reports contain.</summary>
    [Exposed, AllowNull]
    public string ossAppVersion
    {
        get;
        set
        {
            field = value ?? "";
            DebugUtil.AppVersion = field;
        }
    } = "";

    /// <summary>The translated texts of the launch panels, which are needed before the login.</summary>
    [Exposed]
    public VersionUpdateLanguage? languageConfigs
    {
        get => VersionUpdateLanguage.Current;
        set => VersionUpdateLanguage.Current = value;
    }

    /// <summary>The words that are forbidden in names and chat, or null before the scripts have started for the first time.</summary>
    [Exposed] public SensitiveHashWordNode? sensitiveHashWordNode { get; set; }

    /// <summary>True until the content update has finished. Until then, chat messages wait and do not reach the scripts.</summary>
    [Exposed] public bool NeedHandleHotfix { get; set; } = true;

    /// <summary>True after a failed login through the platform's library. The login is repeated as soon as there is a network.</summary>
    public bool needSdkRelogin { get; set; }

    /// <summary>
    /// Raised when the content update has finished, before the new scripts start. During a restart of the game, the old scripts are still
    /// loaded at this point and can handle the event.
    /// </summary>
    [Exposed] public event OnHotFixFinish? HotFixFinishEvent;

    /// <summary>Runs the action after a delay in seconds of game time, or immediately when the delay is close to zero.</summary>
    [Exposed]
    public void Invoke(Action action, float delay) => Invoke(this, action, delay);

    internal static void Invoke(Component host, Action action, float delay)
    {
        if (delay >= LeastDelay) host.Run(RunLater(action, delay));
        else action();
    }

    /// <summary>Called when the scripts have closed: removes their functions from the event, since they can no longer be called.</summary>
    void RemoveScriptHandlers() => HotFixFinishEvent = ScriptDelegates.WithoutClosedScripts(HotFixFinishEvent);

    /// <summary>Updates the services. During a restart, starts the new game when the delay has passed.</summary>
    protected override void OnFrame()
    {
        // The last login has failed. Repeat it as soon as there is a network.
        if (needSdkRelogin && Network.Reachability != NetworkReachability.None)
        {
            needSdkRelogin = false;
            MovrinSDKUtil.StartLogin();
        }
        LiveEntityAdmin.Update(Clock.Delta);
        ResourcesMgr.Instance.Update();
        // Chat messages wait until the content is up to date and the scripts run.
        if (!NeedHandleHotfix && !isStarting) MovrinIMSDKUtil.PassNextMessageToScripts();
        if (m_isRestartGame && Clock.GameTime - m_restartGameTime > RestartDelay)
        {
            m_isRestartGame = false;
            DoRestartGame();
        }
        if (Input.BackPressed) AndroidHelper.OnBackPressed();
    }

    protected override void OnLateFrame() => m_instancedThread.MainThreadUpdate(Clock.Delta);

    /// <summary>Waits for some seconds of game time and then runs the action.</summary>
    static IEnumerator<Wait> RunLater(Action action, float delay)
    {
        yield return Wait.Seconds(delay);
        // Skip the action if it is a function of scripts that have closed during the delay.
        ScriptDelegates.WithoutClosedScripts(action)?.Invoke();
    }
}
