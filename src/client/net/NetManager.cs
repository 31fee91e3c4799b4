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
    public static NetManager? Instance { get; private set; }

    public GameConnection tcpConc { get; private set; } = null!;
    public MsgDispatcher tcpDispt { get; private set; } = null!;

    [NotExposed] public NetManager() { }

    public void Init()
    {
        Instance = this;
        tcpConc = ConnectionFactory.CreateConnection<GameConnection>();
        tcpConc.connectionDelegate = onConnectionSuccess;
        tcpConc.disconnectDelegate = onTcpDisconnect;
        tcpDispt = new(tcpConc);
    }

    public void ConnectGateServer(string ip, int port)
    {
        DebugUtil.LogI($"ConnectGateServer---------------------- ip={ip} port={port}");
        ConnectServer(ip, port);
    }

    public void ConnectGameServer(string ip, int port)
    {
        DebugUtil.LogI($"ConnectGameServer---------------------- ip={ip} port={port}");
        ConnectServer(ip, port);
    }

    public bool IsConnected() => tcpConc.IsConnected();
    public void SendMsg(byte[] body) => tcpConc.SendMessage(body);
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

    public void OnRestart()
    {
        DebugUtil.LogI("NetManager OnRestart Close Socket------------------------");
        Close();
    }

    public void onTcpDisconnect() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnDisconnect);

    [NotExposed] public void onConnectionSuccess() => LuaFunctionCallUtil.Call(LuaMgr.Running?.LuaFuncOnConnectSuccess);

    void ConnectServer(string ip, int port)
    {
        Close();
        tcpConc.Connect(ip, port);
    }
}
