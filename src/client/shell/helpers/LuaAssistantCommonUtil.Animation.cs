namespace Trelm.Shell;

/// <summary>Clips that an object plays by name.</summary>
public static partial class LuaAssistantCommonUtil
{
    public static Curve CreateAnimationCurve() => new();

    /// <summary>A clip that the object lacks is left out.</summary>
    public static void PlayAnimation(Animation? anim, string? animName)
    {
        if (StateOf(anim, animName) is { } state) Play(anim!, state, speed: 1f, from: 0f);
    }

    /// <inheritdoc cref="PlayAnimation"/>
    public static void PlayAnimationReverse(Animation? anim, string? animName)
    {
        if (StateOf(anim, animName) is { } state) Play(anim!, state, speed: -1f, from: state.Length);
    }

    /// <summary>Shows the first pose at once.</summary>
    /// <param name="animState">The default clip where it is empty.</param>
    public static void PlayAnimationFromBeginning(Animation? anim, string? animState)
    {
        if (!anim.IsAlive()) return;
        var name = string.IsNullOrEmpty(animState) ? anim.DefaultClip?.Name ?? "" : animState;
        anim.Play(name);
        if (StateOf(anim, name) is { } state)
        {
            state.Time = 0f;
            anim.Sample();
        }
        anim.Stop();
        anim.Play(name);
    }

    /// <summary>Shows the last pose of all that is playing.</summary>
    public static void SetAnimationInLastSample(Animation? anim)
    {
        if (!anim.IsAlive()) return;
        foreach (var state in anim.States)
            if (state.IsPlaying) state.Time = state.Length;
        anim.Sample();
    }

    /// <summary>Shows the last pose of a clip that the object must have.</summary>
    public static void SetAnimationInLastSample(Animation? anim, string AnimName)
    {
        if (anim.IsAlive()) anim.ShowEnd(AnimName);
    }

    static AnimationState? StateOf(Animation? anim, string? name) => anim.IsAlive() && !string.IsNullOrEmpty(name) ? anim[name] : null;

    static void Play(Animation anim, AnimationState state, float speed, float from)
    {
        (state.Speed, state.Time) = (speed, from);
        anim.Play(state.Name);
    }
}
