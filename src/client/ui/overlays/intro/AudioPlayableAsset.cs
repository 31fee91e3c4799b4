namespace Trelm.UI;

/// <summary>A timeline clip that marks the time of a sound in the intro. The clip does not play the sound itself.</summary>
public sealed class AudioPlayableAsset : IntroClip<IntroAudioPlayableBehaviour>;
