namespace Trelm.Engine;

/// <summary>Has forgotten textures and meshes collected before they fill the card: the collector sees only the small objects that own them.</summary>
/// <remarks>The framework's own memory pressure does the same, but stops the frame for each collection.</remarks>
static class CardMemory
{
    /// <summary>Bytes that may be added before it is worth a look.</summary>
    const long LeastGrowth = 128 << 20;

    static long held, limit = LeastGrowth;

    /// <summary>On any thread, as is the other.</summary>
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
