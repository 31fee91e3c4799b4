using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Collects what the scripts no longer use, spread over the frames.</summary>
sealed class LuaGarbage(LuaState state)
{
    /// <summary>How many host objects are looked at in a frame, to let go of the destroyed ones.</summary>
    const int ObjectsAFrame = 256;

    /// <summary>A collection begins once the scripts use this much more than after the last one; Lua by itself would wait for the double.</summary>
    const double Growth = 1.25;

    static readonly TimeSpan timeAFrame = TimeSpan.FromMilliseconds(0.25);
    double begin;

    /// <summary>The work of one frame: it ends when its time is over, wherever the collection stands.</summary>
    public void Step()
    {
        state.References.LetGoOfDropped();
        state.Objects.Sweep(ObjectsAFrame);
        if (LuaState.MemoryUsed < begin) return;
        var start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start) < timeAFrame)
        {
            if (!Collect("step")) continue;
            begin = LuaState.MemoryUsed * Growth;
            return;
        }
    }

    /// <summary>Everything at once.</summary>
    public void CollectAll()
    {
        state.References.LetGoOfDropped();
        state.Objects.Sweep(state.Objects.Count);
        Collect("collect");
    }

    /// <summary>True when a whole collection has come to its end.</summary>
    bool Collect(string how)
    {
        using var call = new LuaCall(state, LuaSlot.CollectGarbage);
        call.Stack.Push(how);
        call.Run(1, 1);
        return call.Stack.Kind(call.Stack.Count) == LuaKind.Boolean && call.Stack.Get<bool>(call.Stack.Count);
    }
}
