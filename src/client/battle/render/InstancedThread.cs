using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Animates figures on a worker thread. The main thread registers all figures that are to be drawn in a frame. Then the worker computes
/// their poses while the main thread continues, and the main thread draws them in the next frame.
/// </summary>
/// <remarks>
/// The main thread can change the values of a figure at any time. The worker reads copies, which are made while no job is running.
/// </remarks>
public sealed partial class InstancedThread : JobThreadPool.IJob
{
    /// <summary>The meshes that the last job has prepared for drawing.</summary>
    readonly HashSet<InstancedSkinnedMesh> m_renderMeshes = [];

    /// <summary>The list of jobs that the thread pool expects. It contains only this object.</summary>
    readonly List<JobThreadPool.IJob> m_jobs = [];

    /// <summary>The figures registered in this frame.</summary>
    List<Character> m_updateList = new(64);

    /// <summary>The figures that the current job animates.</summary>
    List<Character> m_internalList = new(64);

    /// <summary>Signalled when the current job has finished. Null when there is no job.</summary>
    ManualResetEventSlim? m_threadFrameSyncEvent;

    static InstancedThread() => App.RunEnded += static () => Running = null;

    public InstancedThread()
    {
        m_jobs.Add(this);
        Running = this;
    }

    /// <summary>The instance of the running game, or null when no game is running.</summary>
    public static InstancedThread? Running { get; private set; }

    /// <summary>Registers a figure to be animated and drawn. Further calls in the same frame have no effect.</summary>
    /// <param name="missed">Seconds before this frame in which the figure was not animated. Its clips also advance by this time.</param>
    public void UpdateCharacter(Character character, bool draw, float missed = 0f)
    {
        var isRegistered = character.registered >= 0;
        if (!draw || isRegistered) return;
        character.missedTime = missed;
        character.registered = m_updateList.Count;
        m_updateList.Add(character);
    }

    /// <summary>
    /// Draws the figures of the last job and starts a new job with those of this frame. Call this once per frame, in the late phase.
    /// </summary>
    public void MainThreadUpdate(float deltaTime)
    {
        FastShadowManager.Existing?.UpdateShadow();
        WaitForJob();
        if (m_renderMeshes.Count > 0) FigureSight.Update();
        foreach (var mesh in m_renderMeshes) mesh.DrawCall();
        m_renderMeshes.Clear();

        // Swap the lists, so that the job gets the figures of this frame and the next frame starts with an empty list.
        m_internalList.Clear();
        (m_updateList, m_internalList) = (m_internalList, m_updateList);
        foreach (var character in m_internalList) character.TakeOver();
        if (m_internalList.Count > 0) m_threadFrameSyncEvent = JobThreadPool.Instance.KickJobs(m_jobs, deltaTime);
    }

    /// <summary>Animates the figures of the current job and prepares them for drawing. Called on the worker thread.</summary>
    public void JobUpdate(float deltaTime)
    {
        foreach (var character in m_internalList)
        {
            // Catch errors for each figure, so that a broken one does not prevent the others from being drawn.
            try { character.Advance(deltaTime, m_renderMeshes); }
            catch (Exception exception) { DebugUtil.LogE($"A figure could not be animated: {exception.Message}"); }
        }
        foreach (var mesh in m_renderMeshes) mesh.ThreadUpdate();
    }

    /// <summary>
    /// Removes a figure, so that its meshes can be released. If the last job has already prepared the figure for drawing, it is still drawn
    /// once.
    /// </summary>
    void Remove(Character character)
    {
        WaitForJob();
        if (character.registered < 0) return;
        // Move the last figure to the free index, so that all others keep theirs.
        var last = m_updateList[^1];
        m_updateList[character.registered] = last;
        last.registered = character.registered;
        m_updateList.RemoveAt(m_updateList.Count - 1);
        character.registered = -1;
    }

    /// <summary>Waits until the worker thread has finished the current job, if there is one.</summary>
    void WaitForJob()
    {
        m_threadFrameSyncEvent?.Wait();
        // The thread pool uses the event again for other jobs, so do not wait for it a second time.
        m_threadFrameSyncEvent = null;
    }
}
