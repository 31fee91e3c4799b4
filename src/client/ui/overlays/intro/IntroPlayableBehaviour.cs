namespace Trelm.UI;

/// <summary>Holds the object of a clip, and does nothing else.</summary>
public sealed class IntroPlayableBehaviour : IntroBehaviour;
