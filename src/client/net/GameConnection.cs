using Trelm.Foundation;

namespace Trelm.Net;

/// <summary>The connection to the game's servers; tells its owner when it is made and lost.</summary>
public sealed class GameConnection : SocketConnection
{
    public Action? connectionDelegate, disconnectDelegate;

    public GameConnection() => Reset(isAbnormal: false);

    protected override void OnConnectSuccess() => connectionDelegate?.Invoke();

    protected override void OnDisconnected()
    {
        DebugUtil.LogI("Socket Disconnected");
        disconnectDelegate?.Invoke();
    }
}
