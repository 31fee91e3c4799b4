using Trelm.Scripts;

namespace Trelm.Net;

/// <summary>Drives a connection and hands what arrives to the scripts, in order.</summary>
public sealed class MsgDispatcher(IConnection connection)
{
    IConnection _connection = connection;

    public void ResetConnection(IConnection connection) => _connection = connection;

    /// <summary>Once a frame; all that has arrived goes out in this frame.</summary>
    public void process()
    {
        _connection.Tick(Clock.Delta);
        while (_connection.GetLuaMsg() is { } body)
        {
            // one that the scripts fail on must not hold up those behind it
            try { LuaMgr.Running?.HandleMsg(body); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
