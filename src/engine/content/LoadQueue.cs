using System.Collections.Concurrent;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>
/// Loads assets in the background. Several threads read and decode the files. The main thread then makes the assets, for a limited time in
/// each frame.
/// </summary>
public static class LoadQueue
{
    /// <summary>Requests whose files have not been read yet. Only used while holding <see cref="readerLock"/>.</summary>
    static readonly Queue<AssetRequest> unread = new();

    /// <summary>Requests whose files have been decoded. The main thread takes them from here.</summary>
    static readonly ConcurrentQueue<AssetRequest> decoded = new();

    /// <summary>Requests that had to wait for other assets, and can continue now. Only used by the main thread.</summary>
    static readonly Queue<AssetRequest> resumed = new();

    /// <summary>
    /// The lock on which reading threads wait while there is nothing to read, or while too many decoded files are waiting.
    /// </summary>
    static readonly object readerLock = new();

    /// <summary>Number of reading threads that are waiting.</summary>
    static int idleReaderCount;

    /// <summary>Number of bytes in the decoded files whose assets have not been made yet.</summary>
    static long waitingBytes;

    static LoadQueue()
    {
        GameLoop.Add(FramePhase.Loading, Run);
        var threadCount = Math.Clamp(Environment.ProcessorCount / 2, 1, 4);
        for (var i = 0; i < threadCount; i++) new Thread(ReadAndDecode) { IsBackground = true, Name = $"content {i}" }.Start();
    }

    /// <summary>
    /// Time for making assets in each frame, in milliseconds. At least one asset is made per frame, even if it takes longer.
    /// </summary>
    public static float MillisecondsPerFrame { get; set; } = 2f;

    /// <summary>
    /// Size limit for decoded files, in megabytes. Reading pauses while more than this is waiting to be made into assets.
    /// </summary>
    public static int BufferSize { get; set; } = 4;

    static bool IsFull => waitingBytes > BufferSize * 1048576L;

    /// <summary>Adds a request whose file has to be read.</summary>
    internal static void Add(AssetRequest request)
    {
        lock (readerLock)
        {
            unread.Enqueue(request);
            // PERF: Waking a thread takes more time than the rest of this method, so only do it if one is waiting.
            if (idleReaderCount > 0) Monitor.Pulse(readerLock);
        }
    }

    /// <summary>Continues a request in the next frame. Called when the last asset for which it had to wait is loaded.</summary>
    internal static void Resume(AssetRequest request) => resumed.Enqueue(request);

    /// <summary>Makes assets until the time for this frame is over. Called once in each frame.</summary>
    static void Run()
    {
        var start = Stopwatch.GetTimestamp();
        while (resumed.TryDequeue(out var request) || TakeDecoded(out request))
        {
            request.Continue();
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds >= MillisecondsPerFrame) break;
        }
    }

    /// <summary>Takes the next decoded request. If this makes room for more decoded files, the reading threads continue.</summary>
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

    /// <summary>Reads and decodes files as long as the program runs. This is the work of each reading thread.</summary>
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

    /// <summary>
    /// Returns the next request to read. Waits as long as there is none, or as long as too many decoded files are waiting.
    /// </summary>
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
