using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>A buffer written front to back with values that live for one draw; full, it starts anew in fresh memory.</summary>
sealed unsafe class GlStream(GlDevice device)
{
    const int UsualSize = 4 << 20;

    readonly GlName buffer = new(device, GlKind.Buffer, UsualSize);
    int size, used;

    /// <summary>Binds the buffer and gives room in it for all values of a draw, to be written before <see cref="End"/>.</summary>
    /// <param name="at">The place of the room in the buffer.</param>
    public Span<Vector4> Begin(int count, out int at)
    {
        // an empty room cannot be mapped
        var bytes = Math.Max(1, count) * sizeof(Vector4);
        device.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        if (used + bytes > size)
        {
            size = Math.Max(UsualSize, (int)BitOperations.RoundUpToPowerOf2((uint)bytes));
            device.Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, BufferUsageARB.StreamDraw);
            used = 0;
        }
        // nothing drawn so far reads this part: no need to wait for the card
        var room = device.Gl.MapBufferRange(BufferTargetARB.ArrayBuffer, used, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit);
        at = used;
        used += bytes;
        return new(room, count);
    }

    public void End() => device.Gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);
}
