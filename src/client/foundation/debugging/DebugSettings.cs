namespace Trelm.Foundation;

/// <summary>Switches for developers; the main loop shows them to the scripts.</summary>
[Exposed]
public sealed class DebugSettings
{
    /// <summary>Those of this run.</summary>
    [NotExposed] public static DebugSettings Current { get; } = new();

    public bool isFastChangeMap, isDrawBattleline;
    public bool isNeedPasscode = true;

    /// <summary>Lets <see cref="LogMgr"/> write.</summary>
    public bool isLogoutDebugInfo;

    public bool isShowHeadBar = true, isShowJumpMapHint = true;

    /// <summary>Set by the scripts; read where units are animated.</summary>
    public bool isEnableDebug;

    public int zoomLv = 1;
}
