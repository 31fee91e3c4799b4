using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Trelm.Net;

namespace Trelm.Tests;

/// <summary>Tests the connection to a server with a real socket. The test itself is the server.</summary>
public class SocketConnectionTests : RunTest
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly GameConnection connection = new();
    readonly List<string> events = [];

    /// <summary>The server's end of the connection.</summary>
    Socket server = null!;

    public SocketConnectionTests()
    {
        listener.Start();
        connection.connectionDelegate = () => events.Add("connected");
        connection.disconnectDelegate = () => events.Add("lost");
    }

    int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    public override void Dispose()
    {
        connection.Close();
        server?.Dispose();
        listener.Stop();
        base.Dispose();
    }

    /// <summary>Connects to the listener, and stores the server's end of the connection.</summary>
    void Connect()
    {
        // Spaces around the address are ignored.
        connection.Connect(" 127.0.0.1 ", Port);
        TickUntil(connection.IsConnected);
        server = listener.AcceptSocket();
    }

    void TickUntil(Func<bool> condition) => WaitFor(condition, () => connection.Tick(0f));

    /// <summary>Ticks until a message has arrived, and returns its body.</summary>
    byte[] ReceiveMessage()
    {
        byte[]? body = null;
        TickUntil(() =>
        {
            body ??= connection.GetLuaMsg();
            return body is not null;
        });
        return body!;
    }

    /// <summary>Returns a message as it is sent: the body with its length in front.</summary>
    static byte[] AddLengthPrefix(params byte[] body)
    {
        var message = new byte[4 + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(message, body.Length);
        body.CopyTo(message, 4);
        return message;
    }

    [Fact]
    public void Messages_are_received_whole_however_their_bytes_arrive()
    {
        Connect();
        var longBody = new byte[150_000];
        new Random(1).NextBytes(longBody);

        // The second message is empty.
        byte[] stream = [.. AddLengthPrefix(1, 2, 3), .. AddLengthPrefix(), .. AddLengthPrefix(longBody), .. AddLengthPrefix(9)];
        var sentCount = 0;
        while (sentCount < stream.Length)
        {
            // The first parts are so short that they even split the length prefix.
            var partLength = Math.Min(sentCount < 12 ? 3 : 40_001, stream.Length - sentCount);
            server.Send(stream.AsSpan(sentCount, partLength));
            sentCount += partLength;
            Thread.Sleep(1);
            connection.Tick(0.01f);
        }

        var received = new List<byte[]>();
        TickUntil(() =>
        {
            while (connection.GetLuaMsg() is { } body) received.Add(body);
            return received.Count == 4;
        });
        Assert.Equal([1, 2, 3], received[0]);
        Assert.Empty(received[1]);
        Assert.Equal(longBody, received[2]);
        Assert.Equal([9], received[3]);
    }

    [Fact]
    public void Messages_are_sent_in_order_even_if_they_are_queued_before_connecting_or_too_long_for_one_tick()
    {
        var longBody = new byte[8_000_000];
        new Random(2).NextBytes(longBody);
        connection.SendMessage([1, 2]);
        connection.SendMessage(longBody);
        connection.SendMessage([3]);
        Connect();

        // Read at the server while the connection sends.
        byte[] expected = [.. AddLengthPrefix(1, 2), .. AddLengthPrefix(longBody), .. AddLengthPrefix(3)];
        var received = new byte[expected.Length];
        var count = 0;
        TickUntil(() =>
        {
            while (server.Available > 0) count += server.Receive(received.AsSpan(count));
            return count == expected.Length;
        });
        Assert.True(received.AsSpan().SequenceEqual(expected));
    }

    [Fact]
    public void Tick_receives_a_limited_amount_of_data()
    {
        // The connection receives about 256 KiB in a tick. The last call of the socket can exceed this a little.
        const int MaxBytesPerTick = 300_000;

        // Each message consists of its length, its number and zeros.
        const int MessageCount = 8192, MessageSize = 1024, ZeroCount = MessageSize - 2 * sizeof(int);
        Connect();
        var stream = Enumerable.Range(0, MessageCount)
            .SelectMany(static i => AddLengthPrefix([.. BitConverter.GetBytes(i), .. new byte[ZeroCount]]))
            .ToArray();
        var sendingThread = new Thread(() => server.Send(stream));
        sendingThread.Start();
        var receivedCount = 0;
        TickUntil(() =>
        {
            var countBefore = receivedCount;
            while (connection.GetLuaMsg() is { } body)
            {
                Assert.Equal(receivedCount, BitConverter.ToInt32(body));
                receivedCount++;
            }
            Assert.InRange((receivedCount - countBefore) * MessageSize, 0, MaxBytesPerTick);
            return receivedCount == MessageCount;
        });
        sendingThread.Join();
    }

    [Theory]
    [InlineData(-5)]
    [InlineData(int.MaxValue)]
    public void Invalid_message_length_closes_the_connection(int length)
    {
        Connect();
        var prefix = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(prefix, length);
        server.Send(prefix);
        TickUntil(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);

        // The client can connect again.
        Connect();
    }

    [Fact]
    public void Lost_connection_is_reported_once_and_a_reset_closes_the_socket()
    {
        Connect();
        server.Dispose();
        TickUntil(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);

        // The server receives 0 bytes when the client has closed its socket.
        Connect();
        connection.Reset(isAbnormal: false);
        server.ReceiveTimeout = 60_000;     // Milliseconds.
        Assert.Equal(0, server.Receive(new byte[1]));
        // Only the first connection was lost. With isAbnormal false, the reset of the second one is not reported.
        Assert.Equal(["connected", "lost", "connected"], events);
    }

    [Fact]
    public void Reset_drops_all_messages_of_the_old_connection()
    {
        // The scripts have not read the second message yet, and half of a length prefix has arrived.
        Connect();
        server.Send([.. AddLengthPrefix(1), .. AddLengthPrefix(2), 0, 0]);
        ReceiveMessage();
        connection.SendMessage([3]);
        connection.Reset(isAbnormal: false);

        // On the new connection, both sides receive only the messages that are sent now.
        Connect();
        server.Send(AddLengthPrefix(4));
        connection.SendMessage([5]);
        Assert.Equal([4], ReceiveMessage());
        var expected = AddLengthPrefix(5);
        TickUntil(() => server.Available >= expected.Length);
        var receivedByServer = new byte[expected.Length];
        server.Receive(receivedByServer);
        Assert.Equal(expected, receivedByServer);
    }

    [Fact]
    public void Connecting_to_another_server_closes_the_old_connection()
    {
        var net = new NetManager();
        net.Init();
        net.ConnectGateServer("127.0.0.1", Port);
        TickUntil(() =>
        {
            net.Update();
            return net.IsConnected();
        });
        server = listener.AcceptSocket();
        net.ConnectGameServer("127.0.0.1", Port);
        Assert.False(net.IsConnected());

        // The first server receives 0 bytes when the client has closed its socket.
        server.ReceiveTimeout = 2000;       // Milliseconds.
        Assert.Equal(0, server.Receive(new byte[1]));
        net.Close();
    }

    [Fact]
    public void Last_message_of_a_server_is_received_although_sending_fails()
    {
        // The server has not read the first message when it closes the socket, so the connection is aborted instead of closed.
        Connect();
        connection.SendMessage([1]);
        TickUntil(() => server.Available > 0);
        server.Send(AddLengthPrefix(2, 3));
        server.Dispose();
        connection.SendMessage([4]);
        Assert.Equal([2, 3], ReceiveMessage());
        TickUntil(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);
    }

    [Theory]
    [InlineData("127.0.0.1")]           // The connection is refused.
    [InlineData("255.255.255.255")]     // This address cannot be reached, as if there were no network.
    public void Attempt_to_connect_is_given_up_after_five_seconds(string address)
    {
        // Nothing listens at this port any more.
        var port = Port;
        listener.Stop();
        connection.Connect(address, port);

        // Wait for five seconds, in 50 ticks. The failure is not reported earlier, even if the error is known at once.
        for (var tick = 0; tick < 50; tick++) connection.Tick(0.1f);
        Assert.Equal(ConnectionState.CONNECTING, connection.m_state);
        connection.Tick(0.1f);
        Assert.Equal(["lost"], events);

        // The time of the next attempt is counted from zero.
        connection.Connect(address, port);
        connection.Tick(0.1f);
        Assert.Equal(ConnectionState.CONNECTING, connection.m_state);

        // The name of a server is not allowed as an address, and starts no attempt.
        connection.Reset(isAbnormal: false);
        Assert.Throws<FormatException>(() => connection.Connect("somewhere", 1));
        Assert.Equal(ConnectionState.STOPPED, connection.m_state);
    }
}
