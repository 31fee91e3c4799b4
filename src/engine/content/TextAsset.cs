using System.Text;

namespace Trelm.Engine;

/// <summary>The content of a file that the engine does not interpret, as bytes or as text.</summary>
public sealed class TextAsset(byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;

    /// <summary>The content as UTF-8 text, without a byte order mark.</summary>
    public string Text => field ??= Encoding.UTF8.GetString(Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Bytes.AsSpan(3) : Bytes);
}
