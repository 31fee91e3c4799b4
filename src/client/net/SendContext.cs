namespace Trelm.Net;

/// <summary>A frame on its way out, and how much of it the socket has taken.</summary>
sealed class SendContext(byte[] data)
{
    public readonly byte[] Data = data;
    public int StartIndex;
}
