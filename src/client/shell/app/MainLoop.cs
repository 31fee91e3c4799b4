using System.Diagnostics.CodeAnalysis;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>The one component that carries the application: starts it, steps its services once a frame, and restarts it.</summary>
public sealed partial class MainLoop : Component
{
    /// <summary>Game time between the two halves of a restart.</summary>
    const float RestartDelay = 0.2f;

    /// <summary>Shorter delays run their action at once.</summary>
    const float LeastDelay = 0.01f;

    /// <summary>Stands for a script function that waits for the end of the content update.</summary>
    [Exposed] public delegate void OnHotFixFinish();

    /// <summary>New scripts are on their way, from the start of the program or a restart until they are up.</summary>
    bool isStarting = true;

    bool m_isRestartGame, localNotificationSent;
    float m_restartGameTime;

    [Exposed] public static MainLoop? Instance { get; internal set; }

    [Exposed] public EntityAdmin LiveEntityAdmin { get; private set; } = null!;

    /// <summary>The hand-over to the worker that animates units.</summary>
    [Exposed] public InstancedThread m_instancedThread { get; } = new();

    [Exposed] public DebugSettings MyDebugSettings { get; } = DebugSettings.Current;

    /// <summary>The account's id and login token, empty before the login. The token is a secret: it goes to no log.</summary>
    [Exposed, AllowNull] public string appUid { get; set => field = value ?? ""; } = "";
    [Exposed, AllowNull] public string appToken { get; set => field = value ?? ""; } = "";

    [Exposed, AllowNull] public string version { get; set => field = value ?? ""; } = "";
    [Exposed, AllowNull] public string ossAppVersion { get; set => DebugUtil.AppVersion = field = value ?? ""; } = "";

    /// <summary>The texts known before the login.</summary>
    [Exposed]
    public VersionUpdateLanguage? languageConfigs
    {
        get => VersionUpdateLanguage.Current;
        set => VersionUpdateLanguage.Current = value;
    }

    /// <summary>The forbidden words; null until the scripts have started once.</summary>
    [Exposed] public SensitiveHashWordNode? sensitiveHashWordNode { get; set; }

    /// <summary>The content update has yet to finish: no chat message reaches the scripts.</summary>
    [Exposed] public bool NeedHandleHotfix { get; set; } = true;

    /// <summary>A platform login failed; it is tried again as soon as there is a network.</summary>
    public bool needSdkRelogin { get; set; }

    /// <summary>The content update has finished; the scripts of before, if any, still run.</summary>
    [Exposed] public event OnHotFixFinish? HotFixFinishEvent;

    /// <summary>Runs the action after a delay of game time, within this call where there is none to speak of.</summary>
    [Exposed]
    public void Invoke(Action action, float delay) => Invoke(this, action, delay);

    internal static void Invoke(Component host, Action action, float delay)
    {
        if (delay >= LeastDelay) host.Run(Later(action, delay));
        else action();
    }

    /// <summary>The scripts have closed, and their handlers with them.</summary>
    void ForgetScripts() => HotFixFinishEvent = ScriptDelegates.WithoutDead(HotFixFinishEvent);

    protected override void OnFrame()
    {
        if (needSdkRelogin && Network.Reachability != NetworkReachability.None)
        {
            needSdkRelogin = false;
            MovrinSDKUtil.StartLogin();
        }
        LiveEntityAdmin.Update(Clock.Delta);
        ResourcesMgr.Instance.Update();
        if (!NeedHandleHotfix && !isStarting) MovrinIMSDKUtil.HandOverOne();
        if (m_isRestartGame && Clock.GameTime - m_restartGameTime > RestartDelay)
        {
            m_isRestartGame = false;
            DoRestartGame();
        }
        if (Input.BackPressed) AndroidHelper.OnBackPressed();
    }

    protected override void OnLateFrame() => m_instancedThread.MainThreadUpdate(Clock.Delta);

    static IEnumerator<Wait> Later(Action action, float delay)
    {
        yield return Wait.Seconds(delay);
        // scripts that have closed since take no more calls
        ScriptDelegates.WithoutDead(action)?.Invoke();
    }
}
