using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Net;

/// <summary>
/// Gives scripts access to the server connection. Scripts connect and send messages here, and are called back when the connection is made
/// or lost.
/// </summary>
[Exposed]
public sealed class NetManager
{
    /// <summary>The instance that was initialised last, or null before the first one.</summary>
    public static NetManager? Instance { get; private set; }

    /// <summary>The connection to the server. The same object is used for all servers, one after another.</summary>
    public GameConnection tcpConc { get; private set; } = null!;

    /// <summary>Passes the messages of the connection to the scripts.</summary>
    public MsgDispatcher tcpDispt { get; private set; } = null!;

    [NotExposed] public NetManager() { }

    /// <summary>Creates the connection, which does not connect to a server yet.</summary>
    public void Init()
    {
        Instance = this;
        tcpConc = ConnectionFactory.CreateConnection<GameConnection>();
        tcpConc.connectionDelegate = onConnectionSuccess;
        tcpConc.disconnectDelegate = onTcpDisconnect;
        tcpDispt = new(tcpConc);
    }

    /// <summary>Closes the current connection, and connects to a gate server.</summary>
    public void ConnectGateServer(string ip, int port)
    {
        DebugUtil.LogI($"ConnectGateServer---------------------- ip={ip} port={port}");
        ConnectServer(ip, port);
    }

    /// <summary>Closes the current connection, and connects to a game server.</summary>
    public void ConnectGameServer(string ip, int port)
    {
        DebugUtil.LogI($"ConnectGameServer---------------------- ip={ip} port={port}");
        ConnectServer(ip, port);
    }

    public bool IsConnected() => tcpConc.IsConnected();
    public void SendMsg(byte[] body) => tcpConc.SendMessage(body);

    /// <summary>Sends and receives messages. This is called once per frame.</summary>
    public void Update() => tcpDispt.process();

    /// <summary>
    /// Closes the connection and calls the scripts' disconnect callback, even if nothing was connected. The callback must not connect again
    /// at once: connecting closes the old connection first and would call it again without end.
    /// </summary>
    public void Close()
    {
        tcpConc.Reset(isAbnormal: false);
        onTcpDisconnect();
    }

    /// <summary>Closes the connection when the game restarts.</summary>
    public void OnRestart()
    {
        DebugUtil.LogI("NetManager OnRestart Close Socket------------------------");
        Close();
    }

    /// <summary>Tells the scripts that the connection was closed or lost.</summary>
    public void onTcpDisconnect() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDisconnect);

    /// <summary>Tells the scripts that the connection was made.</summary>
    [NotExposed] public void onConnectionSuccess() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnConnectSuccess);

    void ConnectServer(string ip, int port)
    {
        Close();
        tcpConc.Connect(ip, port);
    }
}
