namespace Trelm.Net;

/// <summary>A stream of whole messages to and from a server, driven once a frame.</summary>
public interface IConnection
{
    /// <summary>Sends a body; it goes out with its length in front.</summary>
    void SendMessage(byte[] body);

    /// <summary>The oldest body that has arrived, or null.</summary>
    byte[]? GetLuaMsg();

    void Tick(float dt);
    bool IsConnected();
}
