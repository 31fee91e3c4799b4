namespace Trelm.Engine;

/// <summary>Movements of members over time, and calls at moments of it.</summary>
public sealed class AnimationClip : EngineObject
{
    /// <summary>In seconds.</summary>
    [Serialised] public float Length { get; set; }

    /// <summary>Pictures a second that it was made with.</summary>
    [Serialised] public float FrameRate { get; set; } = 30f;

    [Serialised] public WrapMode Wrap { get; set; }
    [Serialised] public List<ClipTrack> Tracks { get; set; } = [];

    /// <summary>In the order of their times.</summary>
    [Serialised] public List<ClipEvent> Events { get; set; } = [];

    /// <summary>Puts an object and those below it into the pose of a moment.</summary>
    public void Sample(GameObject target, float time)
    {
        foreach (var track in Tracks) track.Bind(target)?.Apply(time);
    }
}
