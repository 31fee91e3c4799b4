namespace Trelm.Engine;

/// <summary>
/// Translates errors between host and scripts: exceptions of the host become Lua errors, and Lua errors become exceptions.
/// </summary>
sealed class LuaErrors
{
    Exception? pending;
    string pendingText = "";

    /// <summary>Stores the exception of an exposed member until the Lua wrapper around this member raises it as a Lua error.</summary>
    /// <param name="member">Name and parameters of the member, as in "Unit.Hit(self, damage)".</param>
    public void Remember(Exception exception, string member)
    {
        pending = exception;
        pendingText = exception switch
        {
            LuaArgumentException argument => Describe(argument, member),
            // Scripts may pass nil for any engine object, but this member cannot work without the object.
            NullReferenceException => $"'{member}' needs an object that is nil or destroyed",
            _ => exception.Message,
        };
    }

    /// <summary>
    /// Returns the message for the Lua error, and whether Lua should put the script's position in front. An error that comes from another
    /// script has its position already.
    /// </summary>
    public (string Text, bool AddPosition) Take() => (pendingText, pending is not LuaException);

    /// <summary>
    /// Makes an exception from a Lua error. The explanation consists of the message, a zero character and the stack trace. If the error
    /// began as an exception of the host, that is the inner exception.
    /// </summary>
    public LuaException FromScript(string explanation)
    {
        var end = explanation.IndexOf('\0');
        var (message, trace) = end < 0 ? (explanation, "") : (explanation[..end], explanation[(end + 1)..]);
        var cause = pending is not null && message.EndsWith(pendingText, StringComparison.Ordinal) ? pending : null;
        pending = null;
        return new LuaException(message, trace, cause);
    }

    static string Describe(LuaArgumentException problem, string member)
    {
        var open = member.IndexOf('(');
        var names = member[(open + 1)..^1].Split(", ", StringSplitOptions.RemoveEmptyEntries);
        var name = problem.Index <= names.Length ? names[problem.Index - 1] : problem.Index.ToString();
        return $"bad argument '{name}' to '{member[..open]}' ({problem.Message})";
    }
}
