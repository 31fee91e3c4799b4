using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>Lets other threads run code on the main thread, which is the one that runs the game.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> queue = new();
    static int threadId = Environment.CurrentManagedThreadId;

    static MainThread() => App.RunEnded += queue.Clear;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    /// <summary>Makes the calling thread the main thread. Called at the start of the program and at the beginning of every frame.</summary>
    public static void Claim() => threadId = Environment.CurrentManagedThreadId;

    /// <summary>
    /// Throws when the caller is not on the main thread. Only debug builds check this. In other builds such a mistake causes errors some
    /// time later.
    /// </summary>
    [Conditional("DEBUG")]
    public static void Check([CallerMemberName] string member = "")
    {
        if (!IsCurrent) throw new InvalidOperationException($"'{member}' belongs to the main thread: post the call there.");
    }

    /// <summary>Runs the action on the main thread between two frames. Actions run in the order in which they were posted.</summary>
    public static void Post(Action action) => queue.Enqueue(action);

    /// <summary>Runs the posted actions. Actions that are posted meanwhile wait until the next call.</summary>
    public static void Drain()
    {
        for (var left = queue.Count; left > 0 && queue.TryDequeue(out var action); left--)
        {
            try { action(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
