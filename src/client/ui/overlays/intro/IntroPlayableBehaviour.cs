namespace Trelm.UI;

/// <summary>The behaviour of a clip that only marks a part of the intro (<see cref="NewPlayableAsset"/>). It does nothing.</summary>
public sealed class IntroPlayableBehaviour : IntroBehaviour;
