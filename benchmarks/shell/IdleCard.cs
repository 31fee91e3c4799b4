using System.Runtime.InteropServices;

namespace Trelm.Benchmarks;

/// <summary>
/// Stands in for a graphics card on machines where the driver draws in software, which takes far longer than everything else. Textures and
/// meshes are copied, as for a real card, but no pixels are drawn. The driver still handles all other OpenGL calls.
/// </summary>
static unsafe class IdleCard
{
    const uint Complete = 0x8CD5, Rgba = 0x1908, UnsignedByte = 0x1401;

    static byte[] cardMemory = new byte[1 << 24];
    static void* mapped;
    static nuint mappedSize;

    /// <summary>Replaces the OpenGL functions of all windows that are opened from now on.</summary>
    public static void Use()
    {
        // Write to the buffer once, so that its memory really exists before the measurement, like the memory of a graphics card.
        Array.Fill(cardMemory, (byte)1);
        var driver = Window.Function;
        Window.Function = name => name switch
        {
            "glDrawElements" or "glDrawElementsInstanced" or "glClear" => (nint)(delegate* unmanaged<void>)&DoNothing,
            "glGenerateMipmap" or "glCopyTexSubImage2D" => (nint)(delegate* unmanaged<void>)&DoNothing,
            "glTexImage2D" or "glRenderbufferStorage" => (nint)(delegate* unmanaged<void>)&DoNothing,
            "glTexSubImage2D" => (nint)(delegate* unmanaged<uint, int, int, int, int, int, uint, uint, byte*, void>)&CopyTexture,
            "glBufferData" => (nint)(delegate* unmanaged<uint, nint, byte*, uint, void>)&CopyMesh,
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
    static void CopyTexture(uint target, int level, int x, int y, int width, int height, uint format, uint type, byte* pixels)
    {
        var bytesPerPixel = format == Rgba && type == UnsignedByte ? 4 : 1;
        Copy(pixels, width * height * bytesPerPixel);
    }

    [UnmanagedCallersOnly]
    static void CopyMesh(uint target, nint size, byte* values, uint usage)
    {
        if (values != null) Copy(values, (int)size);
    }

    static void Copy(byte* values, int size)
    {
        if (cardMemory.Length < size) cardMemory = new byte[size];
        new ReadOnlySpan<byte>(values, size).CopyTo(cardMemory);
    }

    [UnmanagedCallersOnly]
    static void* Map(uint target, nint start, nuint size, uint access)
    {
        if (mappedSize < size)
        {
            mappedSize = size;
            mapped = NativeMemory.Realloc(mapped, size);
        }
        return mapped;
    }

    [UnmanagedCallersOnly]
    static byte Unmap(uint target) => 1;
}
