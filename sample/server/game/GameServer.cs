using System.Net;
using System.Net.Sockets;

namespace Trelm.Sample.Server.Game;

/// <summary>A small game server for clients on this machine: it lets players in and counts their supplies.</summary>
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

    /// <summary>Longer messages go out deflated.</summary>
    public int DeflateFrom { get; set; } = 512;

    /// <summary>Sends at most so many bytes at once, so that frames arrive in pieces; 0 sends all there is in one go.</summary>
    public int PieceSize { get; set; }

    /// <summary>Milliseconds between two words about the player's supplies, by which a client also knows that the server is there.</summary>
    public int ReminderInterval { get; set; } = 5000;

    /// <summary>Nothing reaches the clients any more, as on a line that died without a sign.</summary>
    public bool IsSilent { get; set; }

    internal World World { get; } = new();

    /// <summary>Without it there is no map to play on.</summary>
    internal Ground? Ground { get; }

    /// <summary>Starts listening; port 0 takes any free one.</summary>
    /// <param name="map">The client's bundle with the data of the island.</param>
    public static GameServer Start(int port = 0, string? map = null) => new(port, map is null ? null : Ground.Open(map));

    /// <summary>Breaks every connection off.</summary>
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
