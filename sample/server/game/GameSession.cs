using System.Buffers.Binary;
using System.IO.Compression;
using System.Net.Sockets;
using System.Threading.Channels;

namespace Trelm.Sample.Server.Game;

/// <summary>
/// The connection to one client. Reads the client's messages and answers them. Each sent frame has a length in four bytes, a byte that
/// tells whether the message is compressed, and the message.
/// </summary>
sealed class GameSession(GameServer server, Socket socket)
{
    /// <summary>Chat command that closes the connection, to test how the client handles this.</summary>
    const string CloseOrder = "/close";

    /// <summary>Chat command that sends data without any meaning, to test how the client handles this.</summary>
    const string NonsenseOrder = "/nonsense";

    const int LongestMessage = 1 << 20;
    const byte Plain = 0, Deflated = 1;

    readonly Channel<byte[]> outgoing = Channel.CreateUnbounded<byte[]>();
    Player? player;
    MapVisit? visit;

    /// <summary>Answers the client's messages until the connection ends.</summary>
    public async Task Run()
    {
        var sending = Write();
        // These reports end by themselves with the connection, so do not wait for them.
        _ = ReportSupplies(sending);
        try
        {
            await Read();
        }
        catch (Exception exception) when (exception is SocketException or IOException or InvalidDataException or ObjectDisposedException)
        {
            // The connection has ended, or the client has sent data that makes no sense.
        }
        catch (Exception exception)
        {
            Fail(exception);
        }
        Close();
        await sending;
    }

    public void Send(Message message) => outgoing.Writer.TryWrite(Frame(message.ToArray()));

    public void Close()
    {
        visit?.End();
        outgoing.Writer.TryComplete();
        socket.Dispose();
    }

    /// <summary>Logs an error of the server itself and closes the connection, so that the player notices it.</summary>
    void Fail(Exception exception)
    {
        Console.Error.WriteLine(exception);
        Close();
    }

    /// <summary>Reads and answers messages. Each begins with its length in four bytes. Only an exception ends this method.</summary>
    async Task Read()
    {
        using var stream = new NetworkStream(socket);
        var prefix = new byte[4];
        while (true)
        {
            await stream.ReadExactlyAsync(prefix);
            var length = BinaryPrimitives.ReadInt32BigEndian(prefix);
            if (length is < 0 or > LongestMessage) throw new InvalidDataException($"A message of {length} bytes.");
            var body = new byte[length];
            await stream.ReadExactlyAsync(body);
            Answer(new(body));
        }
    }

    /// <summary>Reports the player's supplies at regular intervals until the connection ends.</summary>
    async Task ReportSupplies(Task sending)
    {
        while (!sending.IsCompleted)
        {
            await Task.Delay(server.ReminderInterval);
            if (player is not null) Send(player.Stores(DateTime.UtcNow));
        }
    }

    /// <summary>Sends the frames from the queue <see cref="outgoing"/> until the queue is closed.</summary>
    async Task Write()
    {
        try
        {
            var waiting = new List<byte>();
            while (await outgoing.Reader.WaitToReadAsync())
            {
                // Send all waiting frames together.
                while (outgoing.Reader.TryRead(out var frame)) waiting.AddRange(frame);
                var bytes = waiting.ToArray();
                waiting.Clear();
                // Tests can make the server silent, and let it send messages in small pieces.
                if (server.IsSilent) continue;
                var pieceSize = server.PieceSize > 0 ? server.PieceSize : bytes.Length;
                var sentCount = 0;
                while (sentCount < bytes.Length)
                {
                    var piece = bytes.AsMemory(sentCount, Math.Min(pieceSize, bytes.Length - sentCount));
                    sentCount += await socket.SendAsync(piece);
                }
            }
        }
        catch (Exception exception) when (exception is SocketException or ObjectDisposedException) { }
    }

    /// <summary>Handles a message of the client. Messages about the map are passed on to the player's visit there.</summary>
    void Answer(MessageReader message)
    {
        var kind = (MessageKind)message.Short();
        if (kind == MessageKind.Login)
        {
            player = server.World.Enter(message.Text());
            Send(new Message(MessageKind.Welcome).Add(player.Id).Add(player.Name));
            Send(player.Stores(DateTime.UtcNow));
            return;
        }
        // Ignore all other messages until the player has logged in.
        if (player is null) return;
        switch (kind)
        {
            case MessageKind.Collect:
                player.Collect();
                Send(player.Stores(DateTime.UtcNow));
                break;
            case MessageKind.AskCommanders:
                Send(server.World.Commanders());
                break;
            case MessageKind.Order:
                Obey(message.Text());
                break;
            default:
                GetVisit(player)?.Answer(kind, message);
                break;
        }
    }

    /// <summary>Returns the player's visit to the map, and starts it if necessary. Returns null if the server has no map.</summary>
    MapVisit? GetVisit(Player player)
    {
        if (visit is not null || server.Ground is not { } ground) return visit;
        player.War ??= new(ground, player.Id, player.Name);
        visit = new(player.War, Send, Fail);
        return visit;
    }

    /// <summary>Carries out a chat command with which developers test the client.</summary>
    void Obey(string order)
    {
        if (order == CloseOrder) Close();
        // The client reads these four bytes as the length of the next message. No message can have this length.
        else if (order == NonsenseOrder) outgoing.Writer.TryWrite([0xFF, 0xFF, 0xFF, 0xFF]);
    }

    /// <summary>
    /// Returns the frame for a message: its length in four bytes, a byte that tells whether the message is compressed, and the message.
    /// </summary>
    byte[] Frame(byte[] message)
    {
        var isLong = message.Length >= server.DeflateFrom;
        var body = isLong ? Deflate(message) : message;
        var frame = new byte[4 + 1 + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, 1 + body.Length);
        frame[4] = isLong ? Deflated : Plain;
        body.CopyTo(frame, 5);
        return frame;
    }

    static byte[] Deflate(byte[] message)
    {
        using var packed = new MemoryStream();
        using (var deflate = new DeflateStream(packed, CompressionLevel.Optimal)) deflate.Write(message);
        return packed.ToArray();
    }
}
