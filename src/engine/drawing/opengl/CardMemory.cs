namespace Trelm.Engine;

/// <summary>
/// Starts a garbage collection before unused textures and meshes fill the graphics card. The garbage collector itself does not see their
/// memory there, but only the small objects that own it.
/// </summary>
/// <remarks><see cref="GC.AddMemoryPressure"/> has the same purpose, but the collections that it starts stop the current frame.</remarks>
static class CardMemory
{
    /// <summary>Fewest bytes by which the used memory must grow before the next collection.</summary>
    const long LeastGrowth = 128 << 20;

    static long held, limit = LeastGrowth;

    /// <summary>Counts newly used memory. This method and <see cref="Release"/> can be called on any thread.</summary>
    public static void Take(long bytes)
    {
        if (Interlocked.Add(ref held, bytes) <= Interlocked.Read(ref limit)) return;
        Interlocked.Exchange(ref limit, NextLimit);
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    public static void Release(long bytes)
    {
        Interlocked.Add(ref held, -bytes);
        if (NextLimit < Interlocked.Read(ref limit)) Interlocked.Exchange(ref limit, NextLimit);
    }

    static long NextLimit
    {
        get
        {
            var now = Interlocked.Read(ref held);
            return now + Math.Max(LeastGrowth, now / 2);
        }
    }
}
