using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Trelm.Foundation;

namespace Trelm.Net;

/// <summary>
/// A TCP connection for use in the frame loop: it never blocks for long. Each message is sent as its length, a 4-byte big-endian number,
/// followed by its body.
/// </summary>
public class SocketConnection : IConnection
{
    /// <summary>Seconds after which an attempt to connect counts as failed.</summary>
    const float ConnectTimeout = 5f;

    /// <summary>Size in bytes of the length prefix of a message.</summary>
    const int msgLengthSize = 4;

    /// <summary>Maximum number of bytes that a single call of the socket receives.</summary>
    const int recvBuffSize = 10240;

    /// <summary>Initial size in bytes of <see cref="m_splitBuff"/>, which grows when a message is longer.</summary>
    const int splitBuffSize = 102400;

    /// <summary>
    /// Number of bytes after which receiving pauses until the next frame. Otherwise a server that sends without end would freeze the game.
    /// The rest stays in the buffers of the operating system, which makes TCP slow the server down.
    /// </summary>
    const int MaxPerTick = 256 << 10;

    readonly byte[] m_recvBuff = new byte[recvBuffSize];

    /// <summary>Messages that have not been sent completely.</summary>
    readonly Queue<SendContext> m_sendQueue = new();

    /// <summary>Bodies of received messages that the scripts have not read yet.</summary>
    readonly Queue<byte[]> m_luaMsgQueue = new();

    /// <summary>Received bytes that have not been split into messages yet.</summary>
    byte[] m_splitBuff = new byte[splitBuffSize];

    /// <summary>Number of bytes in <see cref="m_splitBuff"/> that are in use.</summary>
    int m_curSplitPos;

    /// <summary>Seconds since the start of the current attempt to connect.</summary>
    float m_connectingTime;
    Socket? m_socket;

    /// <summary>
    /// Maximum length of a received message in bytes. A longer one means that the stream is damaged or hostile, so the connection is
    /// closed.
    /// </summary>
    public static int MaxMessageLength { get; set; } = 64 << 20;

    public ConnectionState m_state { get; private set; }
    public string m_remoteIp { get; private set; } = "";
    public int m_remotePort { get; private set; }
    public EndPoint? localAddress { get; private set; }

    public virtual bool IsConnected() => m_state == ConnectionState.CONNECTED;

    /// <inheritdoc/>
    public virtual byte[]? GetLuaMsg() => m_luaMsgQueue.TryDequeue(out var body) ? body : null;

    /// <inheritdoc/>
    public virtual void SendMessage(byte[] body)
    {
        var message = new byte[msgLengthSize + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(message, body.Length);
        body.CopyTo(message, msgLengthSize);
        Send(message);
    }

    /// <summary>
    /// Queues a message that already has its length prefix. <see cref="Tick"/> sends the queue once the connection is made.
    /// </summary>
    public void Send(byte[] frame)
    {
        if (frame.Length > 0) m_sendQueue.Enqueue(new(frame));
    }

    /// <summary>Starts to connect. Does nothing unless the connection is stopped and <see cref="Reset"/> has created a socket.</summary>
    /// <exception cref="FormatException">The address is not a valid IP address.</exception>
    public void Connect(string ip, int port)
    {
        if (m_state != ConnectionState.STOPPED || m_socket is null) return;
        m_remoteIp = ip.Trim();
        m_remotePort = port;
        var server = new IPEndPoint(IPAddress.Parse(m_remoteIp), port);
        // The socket never blocks, so this call only starts the attempt to connect. It reports this as the error WouldBlock.
        try { m_socket.Connect(server); }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.IsConnected)
        {
            // The connection is already there, so there is nothing to wait for.
            FinishConnecting();
            return;
        }
        catch (SocketException exception)
        {
            // With any other error, the attempt has failed at once, for example because there is no network. Close the socket: a socket
            // that was never used counts as writable, so WaitForConnection() would take it for a connected one.
            if (exception.SocketErrorCode != SocketError.WouldBlock) Close();
        }

        // Wait for the result, even if the attempt has failed already: all failures are reported after the same time.
        m_state = ConnectionState.CONNECTING;
    }

    /// <summary>
    /// Closes the connection, clears the queues of sent and received messages, and creates a socket for the next <see cref="Connect"/>.
    /// </summary>
    /// <param name="isAbnormal">True when the connection was lost, which is then reported through <see cref="OnDisconnected"/>.</param>
    public void Reset(bool isAbnormal)
    {
        DebugUtil.LogI($"Net Reset----------------{isAbnormal}");
        Close();
        m_socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { Blocking = false, NoDelay = true };
        // A long message may have enlarged this buffer. Do not keep the memory for the next connection.
        if (m_splitBuff.Length != splitBuffSize) m_splitBuff = new byte[splitBuffSize];
        m_curSplitPos = 0;
        m_connectingTime = 0f;
        m_luaMsgQueue.Clear();
        m_sendQueue.Clear();
        if (isAbnormal) OnDisconnected();
    }

    /// <summary>Closes the socket. Before the next <see cref="Connect"/>, <see cref="Reset"/> has to create a new one.</summary>
    public void Close()
    {
        if (m_state != ConnectionState.STOPPED)
        {
            DebugUtil.LogI("Socket Shutdown");
            // The shutdown fails if the connection was never made or is already lost. There is nothing left to end in this case.
            try { m_socket?.Shutdown(SocketShutdown.Both); }
            catch (SocketException) { }
        }
        m_socket?.Dispose();
        m_socket = null;
        m_state = ConnectionState.STOPPED;
    }

    /// <summary>
    /// Waits for the result of an attempt to connect, or receives and sends messages. A lost connection is noticed here, too.
    /// </summary>
    /// <param name="dt">Seconds since the last call.</param>
    public virtual void Tick(float dt)
    {
        if (m_state == ConnectionState.CONNECTING)
        {
            WaitForConnection(dt);
            return;
        }
        if (m_state != ConnectionState.CONNECTED) return;

        // A closed connection counts as readable, but has no data.
        var isReadable = m_socket!.Poll(ConstantDefine.pollReadWaitTime, SelectMode.SelectRead);
        var isClosedByServer = isReadable && m_socket.Available == 0;
        if (isClosedByServer)
        {
            ResetLostConnection();
            return;
        }
        var isStillConnected = Receive();
        if (isStillConnected) SendQueue();
    }

    /// <summary>Called when the connection was made.</summary>
    protected virtual void OnConnectSuccess() { }

    /// <summary>Called when the connection was lost, or could not be made.</summary>
    protected virtual void OnDisconnected() { }

    /// <summary>
    /// Checks whether the attempt to connect has succeeded. A failure is always reported after <see cref="ConnectTimeout"/>, even if the
    /// error is known earlier. Scripts that connect again after each failure therefore do not try it in every frame.
    /// </summary>
    void WaitForConnection(float dt)
    {
        m_connectingTime += dt;

        // A socket that can be written to is connected. There is no socket if the attempt has failed in Connect().
        var hasError = m_socket?.Poll(0, SelectMode.SelectError) ?? true;
        var isConnected = m_socket?.Poll(0, SelectMode.SelectWrite) ?? false;
        DebugUtil.LogI($"SocketTick---------err={hasError}, connected={isConnected}");
        if (isConnected && !hasError) FinishConnecting();
        else if (m_connectingTime > ConnectTimeout) ResetLostConnection();
    }

    void FinishConnecting()
    {
        m_state = ConnectionState.CONNECTED;
        localAddress = m_socket!.LocalEndPoint;
        OnConnectSuccess();
    }

    /// <summary>Resets the connection after it was lost or could not be made.</summary>
    void ResetLostConnection()
    {
        // In this state, closing the socket does not try to shut down the connection first.
        m_state = ConnectionState.STOPPED;
        Reset(isAbnormal: true);
    }

    /// <summary>
    /// Receives the data that has arrived, up to about <see cref="MaxPerTick"/> bytes. Returns false when an error has ended the
    /// connection.
    /// </summary>
    bool Receive()
    {
        try
        {
            var totalCount = 0;
            while (totalCount < MaxPerTick && m_socket!.Available > 0)
            {
                var count = m_socket.Receive(m_recvBuff);
                // If the server has closed the connection, the next Tick() notices this.
                if (count == 0) break;
                if (!ReadStream(count)) return false;
                totalCount += count;
            }
            return true;
        }
        catch (SocketException exception)
        {
            DebugUtil.LogW($"Receive Error: {exception.SocketErrorCode}");
            // WouldBlock only means that no data has arrived. With any other error, the connection is lost, which gets its own log entry.
            if (exception.SocketErrorCode == SocketError.WouldBlock) return true;
            DebugUtil.LogW($"Tcp Receive Error: {exception.SocketErrorCode}");
            Reset(isAbnormal: true);
            return false;
        }
    }

    /// <summary>
    /// Appends newly received bytes to <see cref="m_splitBuff"/>, and moves all complete messages from there to the queue for the scripts.
    /// Returns false when a message has an invalid length, which ends the connection.
    /// </summary>
    /// <param name="count">Number of new bytes, which are at the start of <see cref="m_recvBuff"/>.</param>
    bool ReadStream(int count)
    {
        var neededSize = m_curSplitPos + count;
        if (m_splitBuff.Length < neededSize) Array.Resize(ref m_splitBuff, Math.Max(2 * m_splitBuff.Length, neededSize));
        m_recvBuff.AsSpan(0, count).CopyTo(m_splitBuff.AsSpan(m_curSplitPos));
        m_curSplitPos = neededSize;

        var readPosition = 0;
        while (m_curSplitPos - readPosition >= msgLengthSize)
        {
            var length = NetUtilites.ReadInt(m_splitBuff, readPosition, reverseByte: true);
            if (length < 0 || length > MaxMessageLength)
            {
                DebugUtil.LogE($"The server announced a message of {length} bytes: the connection is closed.");
                Reset(isAbnormal: true);
                return false;
            }
            var bodyPosition = readPosition + msgLengthSize;
            var isComplete = m_curSplitPos - bodyPosition >= length;
            if (!isComplete) break;
            m_luaMsgQueue.Enqueue(NetUtilites.ReadBytes(m_splitBuff, bodyPosition, length));
            readPosition = bodyPosition + length;
        }

        // Move the incomplete rest to the start of the buffer.
        m_curSplitPos -= readPosition;
        NetUtilites.MemMove(m_splitBuff, readPosition, 0, m_curSplitPos);
        return true;
    }

    /// <summary>
    /// Sends as much of the queue as the operating system accepts without waiting. The rest is sent by a later <see cref="Tick"/>.
    /// </summary>
    void SendQueue()
    {
        try
        {
            while (m_state == ConnectionState.CONNECTED && m_sendQueue.TryPeek(out var message))
            {
                var unsentData = message.Data.AsSpan(message.StartIndex);
                message.StartIndex += m_socket!.Send(unsentData);
                if (message.StartIndex >= message.Data.Length) m_sendQueue.Dequeue();
            }
        }
        catch (SocketException exception)
        {
            DebugUtil.LogW($"SendQueue: sock err={exception.SocketErrorCode}");
            // WouldBlock only means that the rest has to wait. With any other error, the connection is lost, which gets its own log entry.
            if (exception.SocketErrorCode == SocketError.WouldBlock) return;
            DebugUtil.LogW($"Tcp Send Error: {exception.SocketErrorCode}");
            // Reset() would drop received messages that the scripts have not read yet, such as the reason why the server closes the
            // connection. Wait until they are read: a later Tick() notices the lost connection again.
            if (m_luaMsgQueue.Count == 0) Reset(isAbnormal: true);
        }
    }
}
