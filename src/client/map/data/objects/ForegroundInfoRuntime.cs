namespace Trelm.Map;

/// <summary>The kinds of decorations on a map in the running game, by their ids.</summary>
public sealed class ForegroundInfoRuntime : ForegroundInfo<ForegroundObject>;
