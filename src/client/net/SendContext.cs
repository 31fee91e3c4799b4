namespace Trelm.Net;

/// <summary>A message in the send queue, with the index of the first byte that has not been sent yet.</summary>
sealed class SendContext(byte[] data)
{
    public readonly byte[] Data = data;
    public int StartIndex;
}
