namespace Trelm.UI;

/// <summary>A timeline clip that activates or deactivates an object of the scene when the clip begins.</summary>
public sealed class ActivityControlPlayableAsset : IntroClip<ActivityControlPlayableBehaviour>;
