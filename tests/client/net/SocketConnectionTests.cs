using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Trelm.Net;

namespace Trelm.Tests;

public class SocketConnectionTests : RunTest
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly GameConnection connection = new();
    readonly List<string> events = [];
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

    void Connect()
    {
        connection.Connect(" 127.0.0.1 ", Port);
        Until(connection.IsConnected);
        server = listener.AcceptSocket();
    }

    void Until(Func<bool> done) => WaitFor(done, () => connection.Tick(0f));

    static byte[] Frame(params byte[] body)
    {
        var frame = new byte[4 + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, body.Length);
        body.CopyTo(frame, 4);
        return frame;
    }

    [Fact]
    public void Frames_are_cut_out_of_the_stream_however_it_arrives()
    {
        Connect();
        var large = new byte[150_000];
        new Random(1).NextBytes(large);
        byte[] stream = [.. Frame(1, 2, 3), .. Frame(), .. Frame(large), .. Frame(9)];
        var received = new List<byte[]>();
        for (var at = 0; at < stream.Length;)
        {
            // the first pieces split even the length
            var count = Math.Min(at < 12 ? 3 : 40_001, stream.Length - at);
            server.Send(stream.AsSpan(at, count));
            at += count;
            Thread.Sleep(1);
            connection.Tick(0.01f);
        }
        Until(() =>
        {
            while (connection.GetLuaMsg() is { } body) received.Add(body);
            return received.Count == 4;
        });
        Assert.Equal([1, 2, 3], received[0]);
        Assert.Empty(received[1]);
        Assert.Equal(large, received[2]);
        Assert.Equal([9], received[3]);
    }

    [Fact]
    public void What_was_sent_early_or_did_not_fit_arrives_once_and_in_order()
    {
        var large = new byte[8_000_000];
        new Random(2).NextBytes(large);
        connection.SendMessage([1, 2]);
        connection.SendMessage(large);
        connection.SendMessage([3]);
        Connect();
        byte[] expected = [.. Frame(1, 2), .. Frame(large), .. Frame(3)];
        var received = new byte[expected.Length];
        var count = 0;
        Until(() =>
        {
            while (server.Available > 0) count += server.Receive(received.AsSpan(count));
            return count == expected.Length;
        });
        Assert.True(received.AsSpan().SequenceEqual(expected));
    }

    [Fact]
    public void A_server_that_sends_without_end_does_not_hold_up_the_frame()
    {
        const int count = 8192, most = 300_000;
        Connect();
        var frames = Enumerable.Range(0, count).SelectMany(static i => Frame([.. BitConverter.GetBytes(i), .. new byte[1016]])).ToArray();
        var sending = new Thread(() => server.Send(frames));
        sending.Start();
        int received = 0, before = 0;
        Until(() =>
        {
            while (connection.GetLuaMsg() is { } body) Assert.Equal(received++, BitConverter.ToInt32(body));
            Assert.InRange((received - before) * 1024, 0, most);
            before = received;
            return received == count;
        });
        sending.Join();
    }

    [Theory]
    [InlineData(-5)]
    [InlineData(int.MaxValue)]
    public void A_length_that_no_message_has_ends_the_connection(int length)
    {
        Connect();
        var prefix = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(prefix, length);
        server.Send(prefix);
        Until(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);
        // and stands ready for the next one
        Connect();
    }

    [Fact]
    public void Losing_the_server_is_told_once_and_leaves_no_socket_open()
    {
        Connect();
        server.Dispose();
        Until(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);

        Connect();
        connection.Reset(isAbnormal: false);
        server.ReceiveTimeout = 60_000;
        Assert.Equal(0, server.Receive(new byte[1]));
        Assert.Equal(["connected", "lost", "connected"], events);
    }

    [Fact]
    public void Nothing_is_left_of_the_last_connection()
    {
        Connect();
        // beside a whole message, one that waits for the scripts and half of a third
        server.Send([.. Frame(1), .. Frame(2), 0, 0]);
        byte[]? heard = null;
        Until(() => (heard ??= connection.GetLuaMsg()) is not null);
        connection.SendMessage([3]);
        connection.Reset(isAbnormal: false);
        Connect();
        server.Send(Frame(4));
        connection.SendMessage([5]);
        heard = null;
        Until(() => (heard ??= connection.GetLuaMsg()) is not null && server.Available >= 5);
        var told = new byte[5];
        server.Receive(told);
        Assert.Equal([4], heard);
        Assert.Equal(Frame(5), told);
    }

    [Fact]
    public void The_next_server_takes_the_place_of_the_last()
    {
        var net = new NetManager();
        net.Init();
        net.ConnectGateServer("127.0.0.1", Port);
        Until(() =>
        {
            net.Update();
            return net.IsConnected();
        });
        server = listener.AcceptSocket();
        net.ConnectGameServer("127.0.0.1", Port);
        Assert.False(net.IsConnected());
        server.ReceiveTimeout = 2000;
        Assert.Equal(0, server.Receive(new byte[1]));
        net.Close();
    }

    [Fact]
    public void The_last_words_of_a_server_are_heard_although_sending_fails()
    {
        Connect();
        connection.SendMessage([1]);
        Until(() => server.Available > 0);
        server.Send(Frame(2, 3));
        // with something left unread it breaks the connection off instead of closing it
        server.Dispose();
        connection.SendMessage([4]);
        byte[]? last = null;
        Until(() => (last ??= connection.GetLuaMsg()) is not null);
        Assert.Equal([2, 3], last);
        Until(() => !connection.IsConnected());
        Assert.Equal(["connected", "lost"], events);
    }

    [Theory]
    [InlineData("127.0.0.1")]           // refused
    [InlineData("255.255.255.255")]     // no way leads there, as without a network
    public void A_connection_that_cannot_be_made_is_given_up_after_five_seconds(string address)
    {
        var port = Port;
        listener.Stop();
        connection.Connect(address, port);
        for (var i = 0; i < 50; i++) connection.Tick(0.1f);
        Assert.Equal(ConnectionState.CONNECTING, connection.m_state);
        connection.Tick(0.1f);
        Assert.Equal(["lost"], events);
        // the next attempt has as long
        connection.Connect(address, port);
        connection.Tick(0.1f);
        Assert.Equal(ConnectionState.CONNECTING, connection.m_state);
        connection.Reset(isAbnormal: false);
        Assert.Throws<FormatException>(() => connection.Connect("somewhere", 1));
        Assert.Equal(ConnectionState.STOPPED, connection.m_state);
    }
}
