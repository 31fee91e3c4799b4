namespace Trelm.UI;

/// <summary>Holds the object that a sound of the intro belongs to.</summary>
public sealed class IntroAudioPlayableBehaviour : IntroBehaviour;
