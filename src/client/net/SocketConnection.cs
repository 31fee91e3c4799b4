using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Trelm.Foundation;

namespace Trelm.Net;

/// <summary>A TCP connection that never makes the frame wait: frames of a 4-byte big-endian length and a body, both ways.</summary>
public class SocketConnection : IConnection
{
    const float ConnectTimeout = 5f;
    const int msgLengthSize = 4;
    const int recvBuffSize = 10240, splitBuffSize = 102400;

    /// <summary>A server that never stops must not hold up the frame: the rest waits with the system, which slows the server down.</summary>
    const int MaxPerTick = 256 << 10;

    readonly byte[] m_recvBuff = new byte[recvBuffSize];
    readonly Queue<SendContext> m_sendQueue = new();
    readonly Queue<byte[]> m_luaMsgQueue = new();
    byte[] m_splitBuff = new byte[splitBuffSize];
    int m_curSplitPos;
    float m_connectingTime;
    Socket? m_socket;

    /// <summary>A longer body than this is no message but a broken or hostile stream.</summary>
    public static int MaxMessageLength { get; set; } = 64 << 20;

    public ConnectionState m_state { get; private set; }
    public string m_remoteIp { get; private set; } = "";
    public int m_remotePort { get; private set; }
    public EndPoint? localAddress { get; private set; }

    public virtual bool IsConnected() => m_state == ConnectionState.CONNECTED;
    public virtual byte[]? GetLuaMsg() => m_luaMsgQueue.TryDequeue(out var body) ? body : null;

    public virtual void SendMessage(byte[] body)
    {
        var frame = new byte[msgLengthSize + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, body.Length);
        body.CopyTo(frame, msgLengthSize);
        Send(frame);
    }

    /// <summary>Queues a finished frame; it goes out with the ticks, once there is a connection.</summary>
    public void Send(byte[] frame)
    {
        if (frame.Length > 0) m_sendQueue.Enqueue(new(frame));
    }

    /// <summary>Begins to connect; only from a stopped connection.</summary>
    /// <exception cref="FormatException">The address is no IP address.</exception>
    public void Connect(string ip, int port)
    {
        if (m_state != ConnectionState.STOPPED || m_socket is null) return;
        m_remoteIp = ip.Trim();
        m_remotePort = port;
        var target = new IPEndPoint(IPAddress.Parse(m_remoteIp), port);
        try { m_socket.Connect(target); }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.IsConnected)
        {
            Succeed();
            return;
        }
        catch (SocketException exception)
        {
            // usually "would block": the ticks see how it ends. Without a network it never begins, yet the socket would look connected
            if (exception.SocketErrorCode != SocketError.WouldBlock) Close();
        }
        m_state = ConnectionState.CONNECTING;
    }

    /// <summary>Drops what was queued either way and stands ready for the next connect.</summary>
    /// <param name="isAbnormal">The connection was lost: whoever listens is told.</param>
    public void Reset(bool isAbnormal)
    {
        DebugUtil.LogI($"Net Reset----------------{isAbnormal}");
        Close();
        m_socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { Blocking = false, NoDelay = true };
        if (m_splitBuff.Length != splitBuffSize) m_splitBuff = new byte[splitBuffSize];
        m_curSplitPos = 0;
        m_connectingTime = 0f;
        m_luaMsgQueue.Clear();
        m_sendQueue.Clear();
        if (isAbnormal) OnDisconnected();
    }

    public void Close()
    {
        if (m_state != ConnectionState.STOPPED)
        {
            DebugUtil.LogI("Socket Shutdown");
            try { m_socket?.Shutdown(SocketShutdown.Both); }
            catch (SocketException) { }
        }
        m_socket?.Dispose();
        m_socket = null;
        m_state = ConnectionState.STOPPED;
    }

    public virtual void Tick(float dt)
    {
        if (m_state == ConnectionState.CONNECTING) WaitForConnection(dt);
        else if (m_state == ConnectionState.CONNECTED)
        {
            if (m_socket!.Poll(ConstantDefine.pollReadWaitTime, SelectMode.SelectRead) && m_socket.Available == 0) Lose();
            else if (Receive()) SendQueue();
        }
    }

    protected virtual void OnConnectSuccess() { }
    protected virtual void OnDisconnected() { }

    void WaitForConnection(float dt)
    {
        m_connectingTime += dt;
        bool err = m_socket?.Poll(0, SelectMode.SelectError) ?? true, connected = m_socket?.Poll(0, SelectMode.SelectWrite) ?? false;
        DebugUtil.LogI($"SocketTick---------err={err}, connected={connected}");
        if (connected && !err) Succeed();
        else if (m_connectingTime > ConnectTimeout) Lose();
    }

    void Succeed()
    {
        m_state = ConnectionState.CONNECTED;
        localAddress = m_socket!.LocalEndPoint;
        OnConnectSuccess();
    }

    void Lose()
    {
        m_state = ConnectionState.STOPPED;
        Reset(isAbnormal: true);
    }

    /// <summary>Takes in what has arrived, up to a limit; false when the connection was lost over it.</summary>
    bool Receive()
    {
        try
        {
            for (int taken = 0, count; taken < MaxPerTick && m_socket!.Available > 0; taken += count)
            {
                count = m_socket.Receive(m_recvBuff);
                if (count == 0) break;
                if (!ReadStream(count)) return false;
            }
            return true;
        }
        catch (SocketException exception)
        {
            DebugUtil.LogW($"Receive Error: {exception.SocketErrorCode}");
            if (exception.SocketErrorCode == SocketError.WouldBlock) return true;
            DebugUtil.LogW($"Tcp Receive Error: {exception.SocketErrorCode}");
            Reset(isAbnormal: true);
            return false;
        }
    }

    /// <summary>Appends what the last receive brought and cuts the whole frames off; false when the stream makes no sense.</summary>
    bool ReadStream(int count)
    {
        if (m_splitBuff.Length < m_curSplitPos + count) Array.Resize(ref m_splitBuff, Math.Max(2 * m_splitBuff.Length, m_curSplitPos + count));
        m_recvBuff.AsSpan(0, count).CopyTo(m_splitBuff.AsSpan(m_curSplitPos));
        m_curSplitPos += count;
        var at = 0;
        while (m_curSplitPos - at >= msgLengthSize)
        {
            var length = NetUtilites.ReadInt(m_splitBuff, at, reverseByte: true);
            if (length < 0 || length > MaxMessageLength)
            {
                DebugUtil.LogE($"The server announced a message of {length} bytes: the connection is closed.");
                Reset(isAbnormal: true);
                return false;
            }
            if (m_curSplitPos - at - msgLengthSize < length) break;
            at += msgLengthSize;
            m_luaMsgQueue.Enqueue(NetUtilites.ReadBytes(m_splitBuff, at, length));
            at += length;
        }
        m_curSplitPos -= at;
        NetUtilites.MemMove(m_splitBuff, at, 0, m_curSplitPos);
        return true;
    }

    void SendQueue()
    {
        try
        {
            while (m_state == ConnectionState.CONNECTED && m_sendQueue.TryPeek(out var next))
            {
                next.StartIndex += m_socket!.Send(next.Data.AsSpan(next.StartIndex));
                if (next.StartIndex >= next.Data.Length) m_sendQueue.Dequeue();
            }
        }
        catch (SocketException exception)
        {
            DebugUtil.LogW($"SendQueue: sock err={exception.SocketErrorCode}");
            if (exception.SocketErrorCode == SocketError.WouldBlock) return;
            DebugUtil.LogW($"Tcp Send Error: {exception.SocketErrorCode}");
            // the server's last words, such as why it ends, go to the scripts first: the next tick finds the connection lost as well
            if (m_luaMsgQueue.Count == 0) Reset(isAbnormal: true);
        }
    }
}
