namespace Trelm.Shell;

/// <summary>An empty class that the client does not use. It only exists for scripts that refer to it.</summary>
[Exposed]
public sealed class LuaAssistantGamePlay;
