namespace Trelm.Foundation;

/// <summary>Switches for developers. Scripts reach them through the main loop.</summary>
[Exposed]
public sealed class DebugSettings
{
    /// <summary>The settings that the whole program uses.</summary>
    [NotExposed] public static DebugSettings Current { get; } = new();

    /// <summary>Not used by the client. Scripts can still read and set this switch.</summary>
    public bool isFastChangeMap;

    /// <inheritdoc cref="isFastChangeMap"/>
    public bool isDrawBattleline;

    /// <inheritdoc cref="isFastChangeMap"/>
    public bool isNeedPasscode = true;

    /// <summary>True when <see cref="LogMgr"/> writes errors to the log.</summary>
    public bool isLogoutDebugInfo;

    /// <inheritdoc cref="isFastChangeMap"/>
    public bool isShowHeadBar = true;

    /// <inheritdoc cref="isFastChangeMap"/>
    public bool isShowJumpMapHint = true;

    /// <summary>Not used by the client. Scripts can still set this switch.</summary>
    public bool isEnableDebug;

    /// <summary>Not used by the client. Scripts can still read and set this value.</summary>
    public int zoomLv = 1;
}
