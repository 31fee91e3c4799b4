namespace Trelm.Foundation;

/// <summary>The common base of the game's own components.</summary>
public abstract class TrelmBaseBehaviour : Component;
