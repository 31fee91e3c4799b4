using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>The way for other threads to have something done on the thread that runs the game.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> queue = new();
    static int threadId = Environment.CurrentManagedThreadId;

    static MainThread() => App.RunEnded += queue.Clear;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    /// <summary>Makes the calling thread the main one: at the start of the program, and whenever a frame begins.</summary>
    public static void Claim() => threadId = Environment.CurrentManagedThreadId;

    /// <summary>Guards what only the main thread may do: debug builds say so at once, where others would go wrong some time later.</summary>
    [Conditional("DEBUG")]
    public static void Check([CallerMemberName] string member = "")
    {
        if (!IsCurrent) throw new InvalidOperationException($"'{member}' belongs to the main thread: post the call there.");
    }

    /// <summary>Runs the action between two frames, in the order of posting.</summary>
    public static void Post(Action action) => queue.Enqueue(action);

    /// <summary>Runs what is waiting; what those actions post in turn waits for the next time.</summary>
    public static void Drain()
    {
        for (var left = queue.Count; left > 0 && queue.TryDequeue(out var action); left--)
        {
            try { action(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
