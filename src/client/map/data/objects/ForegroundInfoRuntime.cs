namespace Trelm.Map;

/// <inheritdoc/>
public sealed class ForegroundInfoRuntime : ForegroundInfo<ForegroundObject>;
