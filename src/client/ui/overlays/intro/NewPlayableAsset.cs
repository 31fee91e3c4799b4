namespace Trelm.UI;

/// <summary>A timeline clip that marks a part of the intro for an object. The mark has no effect in the game.</summary>
public sealed class NewPlayableAsset : IntroClip<IntroPlayableBehaviour>;
