using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The hand-over between the main thread and the worker that animates figures: what is drawn in a frame was registered in the one before.</summary>
/// <remarks>
/// Live values belong to the main thread; the worker reads copies that are taken while it waits. Characters and meshes that are released
/// go back to their pools after the next wait.
/// </remarks>
public sealed partial class InstancedThread : JobThreadPool.IJob
{
    public InstancedThread() => Running = this;

    /// <summary>That of the running main loop; null without one.</summary>
    public static InstancedThread? Running { get; private set; }

    /// <summary>Animates and draws a figure in this frame; at most once for each.</summary>
    public void UpdateCharacter(Character character, bool draw) { }

    /// <summary>Once in every late phase: shadows are cleared, the last job is waited for and drawn, this frame's values are taken over, the next job starts.</summary>
    public void MainThreadUpdate(float deltaTime) { }

    public void JobUpdate(float deltaTime) { }
}
