using Trelm.Foundation;

namespace Trelm.Net;

/// <summary>The connection to a game server. Calls its delegates when the connection is made or lost.</summary>
public sealed class GameConnection : SocketConnection
{
    /// <summary>Called when the connection is made.</summary>
    public Action? connectionDelegate;

    /// <summary>Called when the connection is lost or could not be made.</summary>
    public Action? disconnectDelegate;

    public GameConnection() => Reset(isAbnormal: false);

    protected override void OnConnectSuccess() => connectionDelegate?.Invoke();

    protected override void OnDisconnected()
    {
        DebugUtil.LogI("Socket Disconnected");
        disconnectDelegate?.Invoke();
    }
}
