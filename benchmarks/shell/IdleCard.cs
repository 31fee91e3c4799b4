using System.Runtime.InteropServices;

namespace Trelm.Benchmarks;

/// <summary>
/// Stands in for a graphics card where the driver would draw by software, which takes far longer than all else: it takes pictures over as a card does, and fills no pixels.
/// The driver still answers every other call.
/// </summary>
static unsafe class IdleCard
{
    const uint Complete = 0x8CD5, Rgba = 0x1908, UnsignedByte = 0x1401;

    static byte[] taken = [];

    /// <summary>From the next window on.</summary>
    public static void Use()
    {
        var driver = Window.Function;
        Window.Function = name => name switch
        {
            "glDrawElements" or "glDrawElementsInstanced" or "glClear" or "glGenerateMipmap" or "glCopyTexSubImage2D" or "glTexImage2D" or "glRenderbufferStorage" =>
                (nint)(delegate* unmanaged<void>)&DoNothing,
            "glTexSubImage2D" => (nint)(delegate* unmanaged<uint, int, int, int, int, int, uint, uint, byte*, void>)&Take,
            "glCheckFramebufferStatus" => (nint)(delegate* unmanaged<uint, uint>)&Check,
            _ => driver(name),
        };
    }

    [UnmanagedCallersOnly]
    static void DoNothing() { }

    [UnmanagedCallersOnly]
    static uint Check(uint target) => Complete;

    [UnmanagedCallersOnly]
    static void Take(uint target, int level, int x, int y, int width, int height, uint format, uint type, byte* pixels)
    {
        var size = width * height * (format == Rgba && type == UnsignedByte ? 4 : 1);
        if (taken.Length < size) taken = new byte[size];
        new ReadOnlySpan<byte>(pixels, size).CopyTo(taken);
    }
}
