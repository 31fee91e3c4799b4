namespace Trelm.Shell;

/// <summary>This part of the class plays animation clips by their names.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static Curve CreateAnimationCurve() => new();

    /// <summary>Plays a clip from its beginning. Does nothing when the object has no clip of this name.</summary>
    public static void PlayAnimation(Animation? anim, string? animName)
    {
        if (StateOf(anim, animName) is { } state) Play(anim!, state, speed: 1f, startTime: 0f);
    }

    /// <summary>Plays a clip backwards from its end. Does nothing when the object has no clip of this name.</summary>
    public static void PlayAnimationReverse(Animation? anim, string? animName)
    {
        if (StateOf(anim, animName) is { } state) Play(anim!, state, speed: -1f, startTime: state.Length);
    }

    /// <summary>Plays a clip from its beginning and shows its first pose immediately, not only in the next frame.</summary>
    /// <param name="animState">Name of the clip, or empty for the default clip.</param>
    public static void PlayAnimationFromBeginning(Animation? anim, string? animState)
    {
        if (!anim.IsAlive()) return;
        var name = string.IsNullOrEmpty(animState) ? anim.DefaultClip?.Name ?? "" : animState;
        // Stop all clips. This also rewinds them.
        anim.Stop();
        // A clip that was last played backwards keeps its negative speed, and would end at once. So let it play forwards again.
        if (anim[name] is { } state) state.Speed = MathF.Abs(state.Speed);
        anim.Play(name);
        // Show the first pose now. Otherwise, the object would keep its old pose until the next frame.
        anim.Sample();
    }

    /// <summary>Moves all playing clips to their last pose and shows it immediately.</summary>
    public static void SetAnimationInLastSample(Animation? anim)
    {
        if (!anim.IsAlive()) return;
        foreach (var state in anim.States)
            if (state.IsPlaying) state.Time = state.Length;
        anim.Sample();
    }

    /// <summary>Shows the last pose of a clip. Throws an exception when the object has no clip of this name.</summary>
    public static void SetAnimationInLastSample(Animation? anim, string AnimName)
    {
        if (anim.IsAlive()) anim.ShowEnd(AnimName);
    }

    /// <summary>Returns the playback state of a clip, or null when the object has no clip of this name.</summary>
    static AnimationState? StateOf(Animation? anim, string? name) => anim.IsAlive() && !string.IsNullOrEmpty(name) ? anim[name] : null;

    static void Play(Animation anim, AnimationState state, float speed, float startTime)
    {
        state.Speed = speed;
        state.Time = startTime;
        anim.Play(state.Name);
    }
}
