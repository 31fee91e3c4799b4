namespace Trelm.UI;

/// <summary>Sounds from where its object is, once it starts. A loop goes on when the object is gone.</summary>
public sealed class DirectPlaySceneSFX : Component
{
    const int None = -1;

    public string eventPath = "";
    public bool isLoop;

    /// <summary>The sound moves with the object.</summary>
    public bool isMovePos;

    int m_instIndex = None;

    /// <summary>The number of the sound, -1 for none.</summary>
    public int PlayOneShot() => eventPath.Length > 0 && AudioManager.Instance is { } audio ? audio.Play3D(eventPath, Transform.Position, isLoop: isLoop) : None;

    protected override void OnStarted() => m_instIndex = PlayOneShot();

    protected override void OnFrame()
    {
        if (!isMovePos || m_instIndex == None || AudioManager.Instance is not { } audio) return;
        // once it has ended, its number may belong to another
        if (audio.IsPlaying(eventPath, m_instIndex)) audio.SetAudioPostion(eventPath, m_instIndex, Transform.Position);
        else m_instIndex = None;
    }
}
