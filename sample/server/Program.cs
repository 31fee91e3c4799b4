using Trelm.Sample.Server;
using Trelm.Sample.Server.Game;

if (args is not [var folder, .. var options] || !Directory.Exists(folder))
{
    Console.Error.WriteLine("""
        Usage: trelm-server FOLDER [--port NUMBER] [--game-port NUMBER] [--map BUNDLE] [--fault KIND:PATH[:TIMES]]...
        Serves the folder's prepared content to clients on this machine, and the sample's game. The bundle holds the data of its map.
        """);
    return 2;
}

int port = ContentServer.UsualPort, gamePort = GameServer.UsualPort;
string? map = null;
var faults = new List<string>();
for (var i = 0; i + 1 < options.Length; i += 2)
{
    if (options[i] == "--port") port = int.Parse(options[i + 1]);
    else if (options[i] == "--game-port") gamePort = int.Parse(options[i + 1]);
    else if (options[i] == "--map") map = options[i + 1];
    else if (options[i] == "--fault") faults.Add(options[i + 1]);
}

using var game = GameServer.Start(gamePort, map);
using var server = ContentServer.Start(folder, port);
server.GamePort = game.Port;
foreach (var fault in faults) server.Faults.Set(fault);
Console.WriteLine($"Serving {folder} at {server.Url}");
server.WaitForShutdown();
return 0;
