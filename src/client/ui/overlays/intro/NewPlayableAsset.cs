namespace Trelm.UI;

/// <summary>Marks a span of the intro for an object and leaves it alone.</summary>
public sealed class NewPlayableAsset : IntroClip<IntroPlayableBehaviour>;
