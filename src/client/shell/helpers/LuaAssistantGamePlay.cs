namespace Trelm.Shell;

/// <summary>An object that scripts can make and hand around; it has nothing of its own.</summary>
[Exposed]
public sealed class LuaAssistantGamePlay;
