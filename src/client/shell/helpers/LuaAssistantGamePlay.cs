namespace Trelm.Shell;

/// <summary>An empty object that scripts can create and pass around.</summary>
[Exposed]
public sealed class LuaAssistantGamePlay;
