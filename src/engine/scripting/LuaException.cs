namespace Trelm.Engine;

/// <summary>
/// Thrown when a script fails, or when a script calls a member of the host that fails. The message begins with the position in the script.
/// </summary>
public sealed class LuaException(string message, string scriptTrace, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>The stack trace of the script, as Lua writes it.</summary>
    public string ScriptTrace { get; } = scriptTrace;

    public override string ToString()
    {
        var cause = InnerException is { } inner ? $"\n caused by {inner}" : "";
        return $"{GetType().Name}: {Message}\n{ScriptTrace}\n{StackTrace}{cause}";
    }
}
