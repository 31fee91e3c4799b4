using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>
/// A buffer for values that are used by a single draw. It is filled from front to back. When it is full, it gets new memory and is filled
/// from the start again.
/// </summary>
sealed unsafe class GlStream(GlDevice device)
{
    /// <summary>Size of the buffer in bytes, unless a single draw needs more.</summary>
    const int UsualSize = 4 << 20;

    readonly GlName buffer = new(device, GlKind.Buffer, UsualSize);

    /// <summary>Size of the buffer, and how much of it is filled, in bytes.</summary>
    int size, used;

    /// <summary>
    /// Binds the buffer and returns the space for all values of a draw. The caller has to fill it before calling <see cref="End"/>.
    /// </summary>
    /// <param name="offset">The position of this space in the buffer, in bytes.</param>
    public Span<Vector4> Begin(int count, out int offset)
    {
        // A range without any bytes cannot be mapped.
        var bytes = Math.Max(1, count) * sizeof(Vector4);
        device.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        if (used + bytes > size)
        {
            size = Math.Max(UsualSize, (int)BitOperations.RoundUpToPowerOf2((uint)bytes));
            device.Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, BufferUsageARB.StreamDraw);
            used = 0;
        }
        // PERF: no earlier draw reads this range, so the driver does not have to wait for the graphics card.
        var memory = device.Gl.MapBufferRange(BufferTargetARB.ArrayBuffer, used, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit);
        offset = used;
        used += bytes;
        return new(memory, count);
    }

    /// <summary>Gives the filled space to the graphics card.</summary>
    public void End() => device.Gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);
}
