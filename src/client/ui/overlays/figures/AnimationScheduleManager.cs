namespace Trelm.UI;

/// <summary>Plays animation clips after a delay. The component is created with the first request and destroyed with its scene.</summary>
public sealed class AnimationScheduleManager : Component
{
    readonly List<AnimationSchedule> schedules = [];

    public static AnimationScheduleManager? Instance { get; private set; }

    /// <summary>Returns true when no clip is waiting to be played.</summary>
    [Exposed] public static bool IsEmpty() => !Instance.IsAlive() || Instance.schedules.Count == 0;

    /// <summary>Plays a clip of an object after a delay.</summary>
    /// <param name="delay">Seconds until the clip plays.</param>
    [Exposed]
    public static void PlayAnimation(GameObject target, float delay, string clip)
    {
        if (!Instance.IsAlive()) Instance = new GameObject(nameof(AnimationScheduleManager)).Add<AnimationScheduleManager>();
        if (target?.Get<Animation>() is { } player) Instance.schedules.Add(new(player, clip, delay));
        else Log.Warning("Null reference");
    }

    protected override void OnFrame() => schedules.RemoveAll(static schedule => schedule.Advance(Clock.SmoothDelta));

    /// <summary>A clip that is waiting to be played.</summary>
    /// <param name="timer">Seconds that are left until the clip plays.</param>
    sealed class AnimationSchedule(Animation player, string anim, float timer)
    {
        /// <summary>Shortens the delay, and plays the clip when it is over.</summary>
        /// <returns>True when this request is finished: the clip was started, or can no longer be played.</returns>
        public bool Advance(float delta)
        {
            if (!player.IsAlive()) return true;
            timer -= delta;
            if (timer >= 0f) return false;
            if (player.Play(anim))
            {
                // The delay has ended a little earlier, when the timer was 0. So skip the time that has passed since then (-timer). The
                // clip also skips the length of one frame (delta). This is not necessary, but the delays in scripts may be adapted to it.
                player[anim]!.Time = delta - timer;
                player.Sample();
            }
            return true;
        }
    }
}
