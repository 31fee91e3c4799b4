using System.Collections.Concurrent;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>Reads and decodes assets on other threads, and makes them in a slice of each frame.</summary>
public static class LoadQueue
{
    const int MostReaders = 4;

    static readonly BlockingCollection<AssetRequest> unread = [];
    static readonly ConcurrentQueue<AssetRequest> decoded = new();
    static readonly Queue<AssetRequest> returned = new();
    static readonly object room = new();
    static int readers = 2;
    static long waitingBytes;

    static LoadQueue()
    {
        GameLoop.Add(FramePhase.EndOfFrame, Run);
        for (var i = 0; i < MostReaders; i++)
        {
            var index = i;
            new Thread(() => Work(index)) { IsBackground = true, Name = $"content {index}" }.Start();
        }
    }

    /// <summary>How long each frame may spend on making assets, in milliseconds. One asset is always made.</summary>
    public static float Slice { get; set; } = 2f;

    /// <summary>Reading pauses while more megabytes than this wait to be made.</summary>
    public static int BufferSize { get; set; } = 16;

    /// <summary>How many threads read and decode, 1 to 4.</summary>
    public static int Readers
    {
        get => readers;
        set
        {
            lock (room)
            {
                readers = Math.Clamp(value, 1, MostReaders);
                Monitor.PulseAll(room);
            }
        }
    }

    internal static void Add(AssetRequest request) => unread.Add(request);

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
            waitingBytes -= request.Size;
            Monitor.PulseAll(room);
        }
        return true;
    }

    static void Work(int index)
    {
        while (true)
        {
            lock (room)
                while (index >= readers || waitingBytes > BufferSize * 1048576L) Monitor.Wait(room);
            var request = unread.Take();
            request.Decode();
            lock (room) waitingBytes += request.Size;
            decoded.Enqueue(request);
        }
    }
}
