using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Collects what the scripts no longer use, spread over the frames.</summary>
sealed class LuaGarbage(LuaState state)
{
    /// <summary>How many host objects are looked at in a frame, to let go of the destroyed ones.</summary>
    const int ObjectsAFrame = 256;

    /// <summary>A collection begins once the scripts have this many times what they need.</summary>
    const double Slack = 1.5;

    long needed, allocatedBefore;
    bool isCollecting;

    /// <summary>The work of one frame: it ends when its time is over, wherever the collection stands.</summary>
    public void Step()
    {
        state.References.LetGoOfDropped();
        state.Objects.Sweep(ObjectsAFrame);
        var fullness = LuaMemory.Used / (Slack * needed);
        if (!isCollecting)
        {
            if (fullness < 1) return;
            isCollecting = true;
            allocatedBefore = LuaMemory.Allocated;
        }
        // the more has come in meanwhile, the more time, so that the collection keeps up
        var milliseconds = Math.Clamp(4 * fullness - 3.5, 0.5, 4);
        var start = Stopwatch.GetTimestamp();
        while (isCollecting && Stopwatch.GetElapsedTime(start).TotalMilliseconds < milliseconds)
        {
            using var step = new LuaCall(state, LuaSlot.CollectStep);
            isCollecting = !step.Run<bool>(0);
        }
        // what came in during the collection was not looked at
        if (!isCollecting) needed = Math.Max(LuaMemory.Used - (LuaMemory.Allocated - allocatedBefore), 1 << 20);
    }

    /// <summary>Everything at once.</summary>
    public void CollectAll()
    {
        state.References.LetGoOfDropped();
        state.Objects.Sweep(state.Objects.Count);
        using var call = new LuaCall(state, LuaSlot.CollectAll);
        call.Run(0, 0);
    }
}
