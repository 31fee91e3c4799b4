using System.Diagnostics;

namespace Trelm.Foundation;

public static partial class DebugUtil
{
    const float KB = 1024f, MB = 1048576f;

    static readonly Stack<Stopwatch> m_perfValues = [];
    static readonly Dictionary<string, MemFootPrint> memFootPrint = [];
    static readonly Dictionary<string, LoadingPerf> loadingPerf = [];

    /// <summary>Starts a stopwatch. Several can run inside each other.</summary>
    public static void StartPerf() => m_perfValues.Push(Stopwatch.StartNew());

    /// <summary>Stops the stopwatch that was started last, and returns its whole milliseconds. Returns 0 if none is running.</summary>
    public static void StopPerf(out long elapsed) => elapsed = m_perfValues.TryPop(out var watch) ? watch.ElapsedMilliseconds : 0;

    /// <summary>Starts to measure by how many bytes a named piece of work enlarges the heap.</summary>
    [NotExposed]
    public static void StartMemPerf(string name)
    {
        if (!memFootPrint.TryGetValue(name, out var record))
        {
            record = new();
            memFootPrint.Add(name, record);
        }
        // StopMemPerf subtracts this size from the size at the end.
        record.touched = GetMemAllocated();
    }

    /// <summary>Ends the measurement of a named piece of work, and adds its bytes to the total.</summary>
    [NotExposed]
    public static void StopMemPerf(string name)
    {
        if (!memFootPrint.TryGetValue(name, out var record)) return;
        var allocated = GetMemAllocated();
        record.lastAllocated = allocated - record.touched;
        record.total += record.lastAllocated;
        record.touched = allocated;
    }

    [NotExposed] public static void StartMemPerf(Type type) => StartMemPerf(type.FullName!);
    [NotExposed] public static void StopMemPerf(Type type) => StopMemPerf(type.FullName!);

    /// <summary>
    /// Starts to measure the time and the memory that a named loading process needs. A second call with this name has no effect.
    /// </summary>
    [NotExposed]
    public static void StartLoadingPerf(string name) =>
        loadingPerf.TryAdd(name, new() { elapsed = Clock.RealTime, allocated = GetMemAllocated() });

    /// <summary>Ends the measurement of a loading process, and stores its results.</summary>
    [NotExposed]
    public static void StopLoadingPerf(string name)
    {
        if (!loadingPerf.TryGetValue(name, out var record)) return;
        record.elapsed = Clock.RealTime - record.elapsed;
        record.allocated = GetMemAllocated() - record.allocated;
    }

    /// <summary>Returns the used bytes of the managed heap. No garbage is collected before.</summary>
    [NotExposed] public static long GetMemAllocated() => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>Returns a number of bytes with two decimals and a suitable unit, such as "1.50KB".</summary>
    [NotExposed]
    public static string GetReadableMemStr(long sizeInBytes) => Math.Abs(sizeInBytes) switch
    {
        < (long)KB => $"{sizeInBytes:0.00}B",
        < (long)MB => $"{sizeInBytes / KB:0.00}KB",
        _ => $"{sizeInBytes / MB:0.00}MB",
    };

    /// <summary>Bytes by which a named piece of work has enlarged the heap.</summary>
    public sealed class MemFootPrint
    {
        /// <summary>Bytes by which all runs of this work together have enlarged the heap.</summary>
        public long total;

        /// <summary>Bytes by which the last run has enlarged the heap.</summary>
        public long lastAllocated;

        /// <summary>Size of the heap in bytes, at the start of the running measurement or at the end of the last one.</summary>
        public long touched;
    }

    /// <summary>
    /// Seconds and bytes that a named loading process took. While it is running, these are the time and the heap size at its start.
    /// </summary>
    public sealed class LoadingPerf
    {
        public float elapsed;
        public long allocated;
    }
}
