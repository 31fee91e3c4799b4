using System.Collections.Concurrent;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>
/// Loads assets without blocking. Other threads read and decode the files, and the main thread makes the assets from them, for a limited
/// time in each frame.
/// </summary>
public static class LoadQueue
{
    static readonly Queue<AssetRequest> unread = new();
    static readonly ConcurrentQueue<AssetRequest> decoded = new();
    static readonly Queue<AssetRequest> returned = new();
    static readonly object room = new();
    static int idleReaders;
    static long waitingBytes;

    static LoadQueue()
    {
        GameLoop.Add(FramePhase.Loading, Run);
        for (var i = 0; i < Math.Clamp(Environment.ProcessorCount / 2, 1, 4); i++) new Thread(Work) { IsBackground = true, Name = $"content {i}" }.Start();
    }

    /// <summary>The time for making assets in each frame, in milliseconds. At least one asset is made, however long it takes.</summary>
    public static float Slice { get; set; } = 2f;

    /// <summary>Reading pauses while more than this many megabytes of decoded files wait to be made into assets.</summary>
    public static int BufferSize { get; set; } = 4;

    static bool IsFull => waitingBytes > BufferSize * 1048576L;

    internal static void Add(AssetRequest request)
    {
        lock (room)
        {
            unread.Enqueue(request);
            // PERF: Waking a thread takes more time than the rest of this method, so only do it if one is waiting.
            if (idleReaders > 0) Monitor.Pulse(room);
        }
    }

    /// <summary>Continues a request that had to wait for other assets.</summary>
    internal static void Return(AssetRequest request) => returned.Enqueue(request);

    static void Run()
    {
        var start = Stopwatch.GetTimestamp();
        while (returned.TryDequeue(out var request) || TakeDecoded(out request))
        {
            request.Continue();
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds >= Slice) break;
        }
    }

    static bool TakeDecoded([NotNullWhen(true)] out AssetRequest? request)
    {
        if (!decoded.TryDequeue(out request)) return false;
        lock (room)
        {
            var wasFull = IsFull;
            waitingBytes -= request.Size;
            if (wasFull) Monitor.PulseAll(room);
        }
        return true;
    }

    static void Work()
    {
        while (true)
        {
            var request = Take();
            request.Decode();
            lock (room) waitingBytes += request.Size;
            decoded.Enqueue(request);
        }
    }

    static AssetRequest Take()
    {
        lock (room)
        {
            while (unread.Count == 0 || IsFull)
            {
                idleReaders++;
                Monitor.Wait(room);
                idleReaders--;
            }
            return unread.Dequeue();
        }
    }
}
