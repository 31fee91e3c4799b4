namespace Trelm.Engine;

/// <summary>A recorded animation: curves that change members of components, and events that call methods at certain times.</summary>
public sealed class AnimationClip : EngineObject
{
    /// <summary>Length in seconds.</summary>
    [Serialised] public float Length { get; set; }

    /// <summary>Frames per second that the clip was made with.</summary>
    [Serialised] public float FrameRate { get; set; } = 30f;

    [Serialised] public WrapMode Wrap { get; set; }
    [Serialised] public List<ClipTrack> Tracks { get; set; } = [];

    /// <summary>The events, sorted by time.</summary>
    [Serialised] public List<ClipEvent> Events { get; set; } = [];

    /// <summary>Puts an object and its children into the pose that the clip has at a time.</summary>
    public void Sample(GameObject target, float time)
    {
        foreach (var track in Tracks) track.Bind(target)?.Apply(time);
    }
}
