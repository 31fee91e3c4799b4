using Trelm.Scripts;

namespace Trelm.Net;

/// <summary>Updates a connection and passes the received messages to the scripts, in order.</summary>
public sealed class MsgDispatcher(IConnection connection)
{
    IConnection _connection = connection;

    /// <summary>Replaces the connection whose messages are passed on.</summary>
    public void ResetConnection(IConnection connection) => _connection = connection;

    /// <summary>Updates the connection and passes on all messages that have arrived. This has to be called once per frame.</summary>
    public void process()
    {
        _connection.Tick(Clock.Delta);
        while (_connection.GetLuaMsg() is { } body)
        {
            // Catch errors in the scripts, so that one message that fails does not block the following ones.
            try { LuaMgr.Running?.HandleMsg(body); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
