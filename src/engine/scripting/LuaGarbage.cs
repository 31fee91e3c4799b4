using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Runs the garbage collector of Lua in small steps, spread over the frames.</summary>
sealed class LuaGarbage(LuaState state)
{
    /// <summary>Number of host objects that are checked in each frame, to release those that have been destroyed.</summary>
    const int ObjectsPerFrame = 256;

    /// <summary>A garbage collection begins when the scripts use this many times the memory that they need.</summary>
    const double Slack = 1.5;

    /// <summary>
    /// The memory that the scripts need, in bytes: what was left after the last collection. At first 0, so that the first collection begins
    /// at once.
    /// </summary>
    long neededBytes;

    /// <summary>The value of <see cref="LuaMemory.Allocated"/> when the running collection began.</summary>
    long allocatedBefore;

    bool isCollecting;

    /// <summary>
    /// Releases references that are no longer needed, and does a part of the garbage collection. Called in every frame, and returns when
    /// the time for this frame is used up.
    /// </summary>
    public void Step()
    {
        state.References.ReleaseDropped();
        state.Objects.ReleaseDestroyed(ObjectsPerFrame);
        // A new collection begins when this reaches 1.
        var fullness = LuaMemory.Used / (Slack * neededBytes);
        if (!isCollecting)
        {
            if (fullness < 1) return;
            isCollecting = true;
            allocatedBefore = LuaMemory.Allocated;
        }
        // Spend more time the more memory is in use, so that the collection keeps up with new allocations: from 0.5 ms per frame at
        // fullness 1 up to 4 ms at fullness 1.9.
        var milliseconds = Math.Clamp(4 * fullness - 3.5, 0.5, 4);
        var start = Stopwatch.GetTimestamp();
        while (isCollecting && Stopwatch.GetElapsedTime(start).TotalMilliseconds < milliseconds)
        {
            using var step = new LuaCall(state, LuaSlot.CollectStep);
            isCollecting = !step.Run<bool>(argumentCount: 0);
        }
        // Memory that was allocated during the collection may be garbage already, so it doesn't count as needed. Small scripts count as
        // 1 MB, so that they are not collected in every frame.
        if (!isCollecting)
        {
            var allocatedSince = LuaMemory.Allocated - allocatedBefore;
            neededBytes = Math.Max(LuaMemory.Used - allocatedSince, 1 << 20);
        }
    }

    /// <summary>Releases all destroyed host objects and runs a whole garbage collection at once.</summary>
    public void CollectAll()
    {
        state.References.ReleaseDropped();
        state.Objects.ReleaseDestroyed(state.Objects.Count);
        using var call = new LuaCall(state, LuaSlot.CollectAll);
        call.Run(argumentCount: 0, resultCount: 0);
    }
}
