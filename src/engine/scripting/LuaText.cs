using System.Buffers;
using System.Text.Unicode;

namespace Trelm.Engine;

/// <summary>
/// Converts Lua strings to .NET strings and back without losing a byte. Lua strings are usually UTF-8, but may hold any bytes. A byte that
/// is not valid UTF-8 becomes a lone surrogate (U+DC80 to U+DCFF) in the .NET string, and the same byte again on the way back.
/// </summary>
static class LuaText
{
    const int Escape = 0xDC00;

    /// <summary>Returns the greatest number of bytes that <see cref="Encode"/> may write for this text.</summary>
    public static int MostBytes(string text) => text.Length * 3;

    public static string Decode(ReadOnlySpan<byte> bytes)
    {
        char[]? rented = null;
        var chars = bytes.Length <= 512 ? stackalloc char[512] : rented = ArrayPool<char>.Shared.Rent(bytes.Length);
        var length = 0;
        while (true)
        {
            var status = Utf8.ToUtf16(bytes, chars[length..], out var read, out var written, replaceInvalidSequences: false);
            length += written;
            if (status == OperationStatus.Done) break;
            chars[length++] = (char)(Escape + bytes[read]);
            bytes = bytes[(read + 1)..];
        }
        var text = new string(chars[..length]);
        if (rented is not null) ArrayPool<char>.Shared.Return(rented);
        return text;
    }

    public static int Encode(ReadOnlySpan<char> text, Span<byte> bytes)
    {
        var length = 0;
        while (true)
        {
            var status = Utf8.FromUtf16(text, bytes[length..], out var read, out var written, replaceInvalidSequences: false);
            length += written;
            if (status == OperationStatus.Done) return length;
            var stray = text[read];
            if (stray is >= (char)(Escape + 0x80) and <= (char)(Escape + 0xFF)) bytes[length++] = (byte)(stray - Escape);
            else "\uFFFD"u8.CopyTo(bytes[length..(length += 3)]);
            text = text[(read + 1)..];
        }
    }
}
