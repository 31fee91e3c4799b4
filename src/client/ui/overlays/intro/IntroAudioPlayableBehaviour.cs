namespace Trelm.UI;

/// <summary>Holds the object that a sound of the intro belongs to, and does nothing else.</summary>
public sealed class IntroAudioPlayableBehaviour : IntroBehaviour;
