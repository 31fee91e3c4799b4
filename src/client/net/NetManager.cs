using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Net;

/// <summary>The scripts' way to the servers: they connect, send, and hear when a connection is made or lost.</summary>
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
        (tcpConc.connectionDelegate, tcpConc.disconnectDelegate) = (onConnectionSuccess, onTcpDisconnect);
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

    /// <summary>The scripts hear of it also when nothing was connected: who connects again from there must wait a moment.</summary>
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
