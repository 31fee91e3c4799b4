namespace Trelm.Shell;

/// <summary>Brings what the platform's library reports on threads of its own to the main thread.</summary>
public sealed class OVKDispatcher : Component
{
    /// <summary>Guarded by itself. An action may add others: they run in the same frame.</summary>
    static readonly Queue<Action> sExecutionQueue = new();

    internal static void Create() => new GameObject(nameof(OVKDispatcher)) { SurvivesLoads = true }.Add<OVKDispatcher>();

    public static void AddAction(Action? action)
    {
        if (action is null) return;
        lock (sExecutionQueue) sExecutionQueue.Enqueue(action);
    }

    /// <summary>An action that fails ends this frame's turn; the rest waits for the next.</summary>
    protected override void OnFrame()
    {
        lock (sExecutionQueue)
            while (sExecutionQueue.TryDequeue(out var action)) action();
    }
}
