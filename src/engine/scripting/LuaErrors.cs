namespace Trelm.Engine;

/// <summary>
/// Translates errors between host and scripts: exceptions of the host become Lua errors, and Lua errors become exceptions.
/// </summary>
sealed class LuaErrors
{
    /// <summary>The last exception of an exposed member, until the error that it causes in the scripts comes back to the host.</summary>
    Exception? pending;

    string pendingMessage = "";

    /// <summary>Stores the exception of an exposed member until the Lua wrapper around this member raises it as a Lua error.</summary>
    /// <param name="member">Name and parameters of the member, as in "Unit.Hit(self, damage)".</param>
    public void Remember(Exception exception, string member)
    {
        pending = exception;
        pendingMessage = exception switch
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
    public (string Message, bool AddPosition) Take() => (pendingMessage, pending is not LuaException);

    /// <summary>
    /// Makes an exception from a Lua error. The explanation consists of the message, a zero character and the stack trace. If the error
    /// began as an exception of the host, that is the inner exception.
    /// </summary>
    public LuaException FromScript(string explanation)
    {
        var message = explanation;
        var stackTrace = "";
        var messageEnd = explanation.IndexOf('\0');
        if (messageEnd >= 0)
        {
            message = explanation[..messageEnd];
            stackTrace = explanation[(messageEnd + 1)..];
        }
        var beganInHost = pending is not null && message.EndsWith(pendingMessage, StringComparison.Ordinal);
        var cause = beganInHost ? pending : null;
        pending = null;
        return new LuaException(message, stackTrace, cause);
    }

    static string Describe(LuaArgumentException error, string member)
    {
        var nameEnd = member.IndexOf('(');
        var parameters = member[(nameEnd + 1)..^1].Split(", ", StringSplitOptions.RemoveEmptyEntries);
        var parameter = error.Index <= parameters.Length ? parameters[error.Index - 1] : error.Index.ToString();
        return $"bad argument '{parameter}' to '{member[..nameEnd]}' ({error.Message})";
    }
}
