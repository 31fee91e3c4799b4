namespace Trelm.Net;

/// <summary>
/// A connection that sends and receives whole messages. It works only inside of <see cref="Tick"/>, which has to be called once per frame.
/// </summary>
public interface IConnection
{
    /// <summary>Sends a message. The connection adds the length prefix to the given body.</summary>
    void SendMessage(byte[] body);

    /// <summary>Removes the oldest received message from the queue and returns its body. Returns null when the queue is empty.</summary>
    byte[]? GetLuaMsg();

    /// <summary>Sends and receives what is possible without waiting.</summary>
    /// <param name="dt">Seconds since the last call.</param>
    void Tick(float dt);

    bool IsConnected();
}
