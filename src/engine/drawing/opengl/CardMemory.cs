namespace Trelm.Engine;

/// <summary>
/// Starts a garbage collection before unused textures and meshes fill the graphics card. The garbage collector does not do this by itself,
/// because it only sees the small objects that own the memory.
/// </summary>
/// <remarks><see cref="GC.AddMemoryPressure"/> has the same purpose, but the collections that it starts stop the current frame.</remarks>
static class CardMemory
{
    /// <summary>The smallest number of bytes by which the used memory must grow before the next collection.</summary>
    const long LeastGrowth = 128 << 20;

    /// <summary>Bytes on the graphics card that textures and meshes use now.</summary>
    static long usedBytes;

    /// <summary>The next collection starts when <see cref="usedBytes"/> exceeds this number.</summary>
    static long limit = LeastGrowth;

    /// <summary>Counts newly used memory. This method and <see cref="Release"/> can be called on any thread.</summary>
    public static void Take(long bytes)
    {
        if (Interlocked.Add(ref usedBytes, bytes) <= Interlocked.Read(ref limit)) return;
        Interlocked.Exchange(ref limit, NextLimit);
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Counts memory that is no longer used. This can lower the <see cref="limit"/>, so that the next garbage collection does not wait
    /// until the memory is as full as before.
    /// </summary>
    public static void Release(long bytes)
    {
        Interlocked.Add(ref usedBytes, -bytes);
        if (NextLimit < Interlocked.Read(ref limit)) Interlocked.Exchange(ref limit, NextLimit);
    }

    /// <summary>
    /// The value for <see cref="limit"/> after a change of the used memory. The next garbage collection starts when the used memory has
    /// grown by half from now, or by <see cref="LeastGrowth"/> when that is more.
    /// </summary>
    static long NextLimit
    {
        get
        {
            var used = Interlocked.Read(ref usedBytes);
            return used + Math.Max(LeastGrowth, used / 2);
        }
    }
}
