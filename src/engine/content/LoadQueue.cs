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
    /// <summary>Requests whose files have not been read yet. Guarded by <see cref="readerLock"/>.</summary>
    static readonly Queue<AssetRequest> unread = new();

    /// <summary>Requests whose files have been decoded by another thread, for the main thread.</summary>
    static readonly ConcurrentQueue<AssetRequest> decoded = new();

    /// <summary>Requests that had to wait for other assets and can continue now. Only used by the main thread.</summary>
    static readonly Queue<AssetRequest> returned = new();

    /// <summary>Reading threads wait on this lock while there is nothing to read or the buffer is full.</summary>
    static readonly object readerLock = new();

    static int idleReaderCount;

    /// <summary>Number of bytes in the decoded files that wait to be made into assets.</summary>
    static long waitingBytes;

    static LoadQueue()
    {
        GameLoop.Add(FramePhase.Loading, Run);
        var threadCount = Math.Clamp(Environment.ProcessorCount / 2, 1, 4);
        for (var i = 0; i < threadCount; i++) new Thread(ReadAndDecode) { IsBackground = true, Name = $"content {i}" }.Start();
    }

    /// <summary>The time for making assets in each frame, in milliseconds. At least one asset is made, however long it takes.</summary>
    public static float Slice { get; set; } = 2f;

    /// <summary>Reading pauses while more than this many megabytes of decoded files wait to be made into assets.</summary>
    public static int BufferSize { get; set; } = 4;

    static bool IsFull => waitingBytes > BufferSize * 1048576L;

    internal static void Add(AssetRequest request)
    {
        lock (readerLock)
        {
            unread.Enqueue(request);
            // PERF: Waking a thread takes more time than the rest of this method, so only do it if one is waiting.
            if (idleReaderCount > 0) Monitor.Pulse(readerLock);
        }
    }

    /// <summary>Continues a request that had to wait for other assets.</summary>
    internal static void Return(AssetRequest request) => returned.Enqueue(request);

    /// <summary>Makes assets until the time for this frame is over.</summary>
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
        lock (readerLock)
        {
            var wasFull = IsFull;
            waitingBytes -= request.Size;
            if (wasFull) Monitor.PulseAll(readerLock);
        }
        return true;
    }

    /// <summary>The endless work of each reading thread.</summary>
    static void ReadAndDecode()
    {
        while (true)
        {
            var request = WaitForUnread();
            request.Decode();
            lock (readerLock) waitingBytes += request.Size;
            decoded.Enqueue(request);
        }
    }

    static AssetRequest WaitForUnread()
    {
        lock (readerLock)
        {
            while (unread.Count == 0 || IsFull)
            {
                idleReaderCount++;
                Monitor.Wait(readerLock);
                idleReaderCount--;
            }
            return unread.Dequeue();
        }
    }
}
