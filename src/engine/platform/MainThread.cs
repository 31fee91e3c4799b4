using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>The thread that runs the game. Other threads can pass actions to it.</summary>
public static class MainThread
{
    /// <summary>The posted actions that have not run yet.</summary>
    static readonly ConcurrentQueue<Action> queue = new();
    static int threadId = Environment.CurrentManagedThreadId;

    static MainThread() => App.RunEnded += queue.Clear;

    /// <summary>True if the calling thread is the main thread.</summary>
    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    /// <summary>Makes the calling thread the main thread. Called when the program starts, and at the beginning of every frame.</summary>
    public static void Claim() => threadId = Environment.CurrentManagedThreadId;

    /// <summary>
    /// Throws if the caller is not on the main thread. Only debug builds check this. In other builds, using objects on another thread
    /// causes errors at some later time.
    /// </summary>
    [Conditional("DEBUG")]
    public static void Check([CallerMemberName] string member = "")
    {
        if (!IsCurrent) throw new InvalidOperationException($"'{member}' belongs to the main thread: post the call there.");
    }

    /// <summary>Runs the action on the main thread between two frames. Actions run in the order in which they were posted.</summary>
    public static void Post(Action action) => queue.Enqueue(action);

    /// <summary>Runs the posted actions. If an action posts another one, that one waits until the next call.</summary>
    public static void Drain()
    {
        for (var remaining = queue.Count; remaining > 0 && queue.TryDequeue(out var action); remaining--)
        {
            try { action(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
