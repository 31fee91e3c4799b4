using System.Runtime.InteropServices;

namespace Trelm.Benchmarks;

/// <summary>
/// Stands in for a graphics card on machines where the driver draws in software, which takes far longer than everything else. Textures and
/// meshes are copied, as for a real card, but no pixels are drawn. The driver still handles all other OpenGL calls.
/// </summary>
static unsafe class IdleCard
{
    const uint Complete = 0x8CD5, Rgba = 0x1908, UnsignedByte = 0x1401;

    static byte[] taken = new byte[1 << 24];
    static void* mapped;
    static nuint mappedSize;

    /// <summary>Replaces the OpenGL functions of all windows that are opened from now on.</summary>
    public static void Use()
    {
        // Write to the buffer once, so that its memory really exists before the measurement, like the memory of a graphics card.
        Array.Fill(taken, (byte)1);
        var driver = Window.Function;
        Window.Function = name => name switch
        {
            "glDrawElements" or "glDrawElementsInstanced" or "glClear" or "glGenerateMipmap" or "glCopyTexSubImage2D" or "glTexImage2D" or "glRenderbufferStorage" =>
                (nint)(delegate* unmanaged<void>)&DoNothing,
            "glTexSubImage2D" => (nint)(delegate* unmanaged<uint, int, int, int, int, int, uint, uint, byte*, void>)&Take,
            "glBufferData" => (nint)(delegate* unmanaged<uint, nint, byte*, uint, void>)&TakeMesh,
            "glMapBufferRange" => (nint)(delegate* unmanaged<uint, nint, nuint, uint, void*>)&Map,
            "glUnmapBuffer" => (nint)(delegate* unmanaged<uint, byte>)&Unmap,
            "glCheckFramebufferStatus" => (nint)(delegate* unmanaged<uint, uint>)&Check,
            _ => driver(name),
        };
    }

    [UnmanagedCallersOnly]
    static void DoNothing() { }

    [UnmanagedCallersOnly]
    static uint Check(uint target) => Complete;

    [UnmanagedCallersOnly]
    static void Take(uint target, int level, int x, int y, int width, int height, uint format, uint type, byte* pixels) =>
        Copy(pixels, width * height * (format == Rgba && type == UnsignedByte ? 4 : 1));

    [UnmanagedCallersOnly]
    static void TakeMesh(uint target, nint size, byte* values, uint usage)
    {
        if (values != null) Copy(values, (int)size);
    }

    static void Copy(byte* values, int size)
    {
        if (taken.Length < size) taken = new byte[size];
        new ReadOnlySpan<byte>(values, size).CopyTo(taken);
    }

    [UnmanagedCallersOnly]
    static void* Map(uint target, nint start, nuint size, uint access)
    {
        if (mappedSize < size) mapped = NativeMemory.Realloc(mapped, mappedSize = size);
        return mapped;
    }

    [UnmanagedCallersOnly]
    static byte Unmap(uint target) => 1;
}
