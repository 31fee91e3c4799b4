namespace Trelm.UI;

/// <summary>Marks the span of a sound in the intro; the sound itself is played elsewhere.</summary>
public sealed class AudioPlayableAsset : IntroClip<IntroAudioPlayableBehaviour>;
