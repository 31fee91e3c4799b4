namespace Trelm.Engine;

/// <summary>An error raised by a script, or passed on through one: the message begins with the script's own position.</summary>
public sealed class LuaException(string message, string scriptTrace, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>The calls that led there, as Lua writes them.</summary>
    public string ScriptTrace { get; } = scriptTrace;

    public override string ToString() => $"{GetType().Name}: {Message}\n{ScriptTrace}\n{StackTrace}{(InnerException is { } inner ? $"\n caused by {inner}" : "")}";
}
