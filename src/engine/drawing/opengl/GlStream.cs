using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>A buffer written front to back with values that live for one draw; full, it starts anew in fresh memory.</summary>
sealed unsafe class GlStream(GlDevice device)
{
    const int Size = 4 << 20;

    readonly GlName buffer = new(device, GlKind.Buffer, Size);
    int used = Size;

    /// <summary>Room for a whole draw, mapped once; give it back with <see cref="End"/>.</summary>
    public Span<Vector4> Begin(int count, out int at)
    {
        var bytes = count * sizeof(Vector4);
        if (bytes > Size) throw new ArgumentException($"{count} vectors are more than one draw can carry.");
        device.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        if (used + bytes > Size)
        {
            device.Gl.BufferData(BufferTargetARB.ArrayBuffer, Size, null, BufferUsageARB.StreamDraw);
            used = 0;
        }
        var target = device.Gl.MapBufferRange(BufferTargetARB.ArrayBuffer, used, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit);
        at = used;
        used += bytes;
        return new(target, count);
    }

    public void End() => device.Gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);

    /// <summary>Leaves the buffer bound and gives the place of the values in it.</summary>
    public int Write(ReadOnlySpan<Vector4> values)
    {
        var bytes = values.Length * sizeof(Vector4);
        if (bytes > Size) throw new ArgumentException($"{values.Length} vectors are more than one draw can carry.");
        device.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Id);
        if (used + bytes > Size)
        {
            device.Gl.BufferData(BufferTargetARB.ArrayBuffer, Size, null, BufferUsageARB.StreamDraw);
            used = 0;
        }
        // nothing drawn so far reads this part: no need to wait for the card
        var target = device.Gl.MapBufferRange(BufferTargetARB.ArrayBuffer, used, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit);
        values.CopyTo(new Span<Vector4>(target, values.Length));
        device.Gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);
        var at = used;
        used += bytes;
        return at;
    }
}
