namespace Trelm.UI;

/// <summary>Holds its object through a span of the intro.</summary>
public sealed class IntroPlayableBehaviour : IntroBehaviour;
