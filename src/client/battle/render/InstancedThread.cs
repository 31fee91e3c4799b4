using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The hand-over between the main thread and the worker that animates figures: what is drawn in a frame was registered in the one before.</summary>
/// <remarks>Live values belong to the main thread; the worker reads copies that are taken while it rests.</remarks>
public sealed partial class InstancedThread : JobThreadPool.IJob
{
    readonly HashSet<InstancedSkinnedMesh> m_renderMeshes = [];
    readonly List<JobThreadPool.IJob> m_jobs = [];

    /// <summary>Those of this frame, and those of the job.</summary>
    List<Character> m_updateList = new(64), m_internalList = new(64);

    /// <summary>Set once the job has run; null when none is on its way.</summary>
    ManualResetEventSlim? m_threadFrameSyncEvent;

    static InstancedThread() => App.RunEnded += static () => Running = null;

    public InstancedThread()
    {
        m_jobs.Add(this);
        Running = this;
    }

    /// <summary>That of the running main loop; null without one.</summary>
    public static InstancedThread? Running { get; private set; }

    /// <summary>Animates and draws a figure in this frame.</summary>
    /// <param name="missed">Seconds before this frame in which it rested.</param>
    public void UpdateCharacter(Character character, bool draw, float missed = 0f)
    {
        if (!draw || character.registered >= 0) return;
        character.missed = missed;
        character.registered = m_updateList.Count;
        m_updateList.Add(character);
    }

    /// <summary>Once in every late phase: shadows are cleared, the last job is waited for and drawn, this frame's values are taken over, the next job starts.</summary>
    public void MainThreadUpdate(float deltaTime)
    {
        FastShadowManager.Existing?.UpdateShadow();
        Wait();
        if (m_renderMeshes.Count > 0) FigureSight.Update();
        foreach (var mesh in m_renderMeshes) mesh.DrawCall();
        m_renderMeshes.Clear();
        m_internalList.Clear();
        (m_updateList, m_internalList) = (m_internalList, m_updateList);
        foreach (var character in m_internalList) character.TakeOver();
        if (m_internalList.Count > 0) m_threadFrameSyncEvent = JobThreadPool.Instance.KickJobs(m_jobs, deltaTime);
    }

    public void JobUpdate(float deltaTime)
    {
        foreach (var character in m_internalList)
        {
            // one that fails must not keep the others from their picture
            try { character.Advance(deltaTime, m_renderMeshes); }
            catch (Exception exception) { DebugUtil.LogE($"A figure could not be animated: {exception.Message}"); }
        }
        foreach (var mesh in m_renderMeshes) mesh.ThreadUpdate();
    }

    /// <summary>Lets go of a figure at once. What the worker has laid out of it is still drawn.</summary>
    void Remove(Character character)
    {
        Wait();
        if (character.registered < 0) return;
        var last = m_updateList[^1];
        m_updateList[character.registered] = last;
        last.registered = character.registered;
        m_updateList.RemoveAt(m_updateList.Count - 1);
        character.registered = -1;
    }

    void Wait()
    {
        // the event serves another job as soon as this one is over
        m_threadFrameSyncEvent?.Wait();
        m_threadFrameSyncEvent = null;
    }
}
