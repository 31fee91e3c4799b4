using System.Buffers;
using System.Text.Unicode;

namespace Trelm.Engine;

/// <summary>
/// Converts Lua strings to .NET strings and back without losing a byte. Lua strings are usually UTF-8, but may hold any bytes. A byte that
/// is not valid UTF-8 becomes a lone surrogate (U+DC80 to U+DCFF) in the .NET string, and the same byte again on the way back.
/// </summary>
static class LuaText
{
    /// <summary>The surrogate that stands for an invalid byte is this number plus the byte.</summary>
    const int Escape = 0xDC00;

    /// <summary>Strings of up to this many bytes are decoded on the stack, without renting an array.</summary>
    const int StackLength = 512;

    /// <summary>Returns the greatest number of bytes that <see cref="Encode"/> may write for this text.</summary>
    public static int MaxByteCount(string text) => text.Length * 3;

    /// <summary>Returns the bytes of a Lua string as a .NET string.</summary>
    public static string Decode(ReadOnlySpan<byte> bytes)
    {
        var rented = bytes.Length <= StackLength ? null : ArrayPool<char>.Shared.Rent(bytes.Length);
        var chars = rented is null ? stackalloc char[StackLength] : rented;
        var length = 0;
        while (true)
        {
            // The conversion stops at the first invalid byte. Keep this byte as a surrogate, from which Encode restores it.
            var status = Utf8.ToUtf16(bytes, chars[length..], out var readCount, out var writtenCount, replaceInvalidSequences: false);
            length += writtenCount;
            if (status == OperationStatus.Done) break;
            var invalidByte = bytes[readCount];
            chars[length++] = (char)(Escape + invalidByte);
            bytes = bytes[(readCount + 1)..];
        }
        var text = new string(chars[..length]);
        if (rented is not null) ArrayPool<char>.Shared.Return(rented);
        return text;
    }

    /// <summary>Writes the bytes of a text and returns their number.</summary>
    public static int Encode(ReadOnlySpan<char> text, Span<byte> bytes)
    {
        var length = 0;
        while (true)
        {
            // The conversion stops at the first lone surrogate. Usually, Decode has written this surrogate for a byte that was not valid
            // UTF-8, so write this byte again, and continue after it. All other lone surrogates become the replacement character U+FFFD.
            var status = Utf8.FromUtf16(text, bytes[length..], out var readCount, out var writtenCount, replaceInvalidSequences: false);
            length += writtenCount;
            if (status == OperationStatus.Done) return length;
            var surrogate = text[readCount];
            var standsForByte = surrogate is >= (char)(Escape + 0x80) and <= (char)(Escape + 0xFF);
            if (standsForByte)
            {
                bytes[length++] = (byte)(surrogate - Escape);
            }
            else
            {
                var replacement = "\uFFFD"u8;
                replacement.CopyTo(bytes[length..]);
                length += replacement.Length;
            }
            text = text[(readCount + 1)..];
        }
    }
}
