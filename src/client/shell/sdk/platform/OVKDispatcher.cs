namespace Trelm.Shell;

/// <summary>Runs actions on the main thread, for the platform's library, which reports its results on other threads.</summary>
public sealed class OVKDispatcher : Component
{
    /// <summary>
    /// The waiting actions. Lock this queue to access it. An action that is added by another one still runs in the same frame.
    /// </summary>
    static readonly Queue<Action> sExecutionQueue = new();

    /// <summary>Creates the object that runs the actions. It survives the loading of other scenes.</summary>
    internal static void Create() => new GameObject(nameof(OVKDispatcher)) { SurvivesLoads = true }.Add<OVKDispatcher>();

    /// <summary>Lets an action run on the main thread, in the next frame. Can be called on any thread.</summary>
    public static void AddAction(Action? action)
    {
        if (action is null) return;
        lock (sExecutionQueue) sExecutionQueue.Enqueue(action);
    }

    /// <summary>Runs the waiting actions. If one of them throws an exception, the remaining ones wait for the next frame.</summary>
    protected override void OnFrame()
    {
        lock (sExecutionQueue)
            while (sExecutionQueue.TryDequeue(out var action)) action();
    }
}
