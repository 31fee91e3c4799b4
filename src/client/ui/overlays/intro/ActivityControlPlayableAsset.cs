namespace Trelm.UI;

/// <summary>Switches an object of the scene when the clip begins.</summary>
public sealed class ActivityControlPlayableAsset : IntroClip<ActivityControlPlayableBehaviour>;
