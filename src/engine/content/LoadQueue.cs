using System.Collections.Concurrent;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>Reads and decodes assets on other threads, and makes them in a slice of each frame.</summary>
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

    /// <summary>How long each frame may spend on making assets, in milliseconds. One asset is always made.</summary>
    public static float Slice { get; set; } = 2f;

    /// <summary>Reading pauses while more megabytes than this wait to be made.</summary>
    public static int BufferSize { get; set; } = 4;

    static bool IsFull => waitingBytes > BufferSize * 1048576L;

    internal static void Add(AssetRequest request)
    {
        lock (room)
        {
            unread.Enqueue(request);
            // waking a thread costs more than all the rest
            if (idleReaders > 0) Monitor.Pulse(room);
        }
    }

    /// <summary>Takes back a request that had to wait for others.</summary>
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
