namespace Trelm.UI;

/// <summary>The behaviour of a clip that only marks the time of a sound (<see cref="AudioPlayableAsset"/>). It does nothing.</summary>
public sealed class IntroAudioPlayableBehaviour : IntroBehaviour;
