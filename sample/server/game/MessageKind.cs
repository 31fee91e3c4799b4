namespace Trelm.Sample.Server.Game;

/// <summary>What a message says: below 100 the client speaks, from there on the server.</summary>
enum MessageKind : ushort
{
    Login = 1, Collect = 2, AskCommanders = 3, Order = 4,
    Welcome = 101, Stores = 102, Commanders = 103,
}
