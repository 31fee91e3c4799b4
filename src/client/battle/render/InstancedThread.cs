namespace Trelm.Battle;

/// <summary>The hand-over between the main thread and the worker that animates units. No unit is animated yet, so it never has a job to give or to wait for.</summary>
public sealed partial class InstancedThread
{
    /// <summary>Once in every late phase: takes the last frame's work from the worker, draws it and hands over the next.</summary>
    public void MainThreadUpdate(float deltaTime) { }
}
