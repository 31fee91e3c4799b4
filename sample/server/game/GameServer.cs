using System.Net;
using System.Net.Sockets;

namespace Trelm.Sample.Server.Game;

/// <summary>
/// A small game server for clients on this machine. It accepts their connections, and a <see cref="GameSession"/> answers each client.
/// </summary>
public sealed class GameServer : IDisposable
{
    public const int UsualPort = 8090;

    readonly TcpListener listener;
    readonly CancellationTokenSource stop = new();
    readonly List<GameSession> sessions = [];

    GameServer(int port, Ground? ground)
    {
        Ground = ground;
        listener = new(IPAddress.Loopback, port);
        listener.Start();
        _ = Accept();
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Messages of at least this many bytes are sent compressed.</summary>
    public int DeflateFrom { get; set; } = 512;

    /// <summary>The largest number of bytes to send at once, which lets tests split messages into pieces. 0 means no limit.</summary>
    public int PieceSize { get; set; }

    /// <summary>
    /// Milliseconds between two reports of a player's supplies. They also show the client that the connection still works.
    /// </summary>
    public int ReminderInterval { get; set; } = 5000;

    /// <summary>True to send nothing more to the clients, as if the connection had been lost without notice.</summary>
    public bool IsSilent { get; set; }

    internal World World { get; } = new();

    /// <summary>The land of the map, or null for a server without a map.</summary>
    internal Ground? Ground { get; }

    /// <summary>Starts a server. Port 0 takes any free port.</summary>
    /// <param name="map">Path of the client's asset bundle with the data of the island, or null for a server without a map.</param>
    public static GameServer Start(int port = 0, string? map = null) => new(port, map is null ? null : Ground.Open(map));

    /// <summary>Closes the connections to all clients.</summary>
    public void CloseConnections()
    {
        foreach (var session in Sessions) session.Close();
    }

    public void Dispose()
    {
        stop.Cancel();
        listener.Stop();
        CloseConnections();
    }

    GameSession[] Sessions
    {
        get
        {
            lock (sessions) return [.. sessions];
        }
    }

    async Task Accept()
    {
        try
        {
            while (true) _ = Serve(await listener.AcceptSocketAsync(stop.Token));
        }
        catch (Exception exception) when (exception is OperationCanceledException or SocketException or ObjectDisposedException) { }
    }

    async Task Serve(Socket socket)
    {
        var session = new GameSession(this, socket);
        lock (sessions) sessions.Add(session);
        await session.Run();
        lock (sessions) sessions.Remove(session);
    }
}
