namespace Trelm.UI;

/// <summary>Plays a sound at the position of its object when the object starts. A loop continues after the object was destroyed.</summary>
public sealed class DirectPlaySceneSFX : Component
{
    /// <summary>The id that stands for no sound.</summary>
    const int None = -1;

    public string eventPath = "";
    public bool isLoop;

    /// <summary>True to move the sound together with the object.</summary>
    public bool isMovePos;

    /// <summary>Id of the playing sound in the <see cref="AudioManager"/>.</summary>
    int m_instIndex = None;

    /// <summary>Plays the sound. Returns its id, or -1 when nothing plays.</summary>
    public int PlayOneShot()
    {
        if (eventPath.Length == 0 || AudioManager.Instance is not { } audio) return None;
        return audio.Play3D(eventPath, Transform.Position, isLoop: isLoop);
    }

    protected override void OnStarted() => m_instIndex = PlayOneShot();

    /// <summary>Moves the sound to the position of the object, if <see cref="isMovePos"/> is set.</summary>
    protected override void OnFrame()
    {
        if (!isMovePos || m_instIndex == None || AudioManager.Instance is not { } audio) return;
        // After the sound has ended, its id may be used for another sound, which must not be moved.
        if (audio.IsPlaying(eventPath, m_instIndex)) audio.SetAudioPostion(eventPath, m_instIndex, Transform.Position);
        else m_instIndex = None;
    }
}
