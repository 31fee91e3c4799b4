namespace Trelm.UI;

/// <summary>A timeline clip that marks a part of the intro for an object, but does not change the object.</summary>
public sealed class NewPlayableAsset : IntroClip<IntroPlayableBehaviour>;
