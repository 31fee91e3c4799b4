namespace Trelm.Engine;

/// <summary>
/// Translates errors between host and scripts: exceptions of the host become Lua errors, and Lua errors become exceptions.
/// </summary>
sealed class LuaErrors
{
    /// <summary>The last exception of an exposed member. It is kept until the Lua error that it causes returns to the host.</summary>
    Exception? pending;

    /// <summary>The message of the Lua error that the pending exception causes.</summary>
    string pendingMessage = "";

    /// <summary>Stores the exception of an exposed member. The Lua function that wraps this member then raises it as a Lua error.</summary>
    /// <param name="member">Name and parameters of the member, as in "Unit.Hit(self, damage)".</param>
    public void Remember(Exception exception, string member)
    {
        pending = exception;
        pendingMessage = exception switch
        {
            LuaArgumentException argument => Describe(argument, member),
            // Scripts may pass nil for every engine object, even if the member cannot work without the object.
            NullReferenceException => $"'{member}' failed because an object that it needs is nil or destroyed",
            _ => exception.Message,
        };
    }

    /// <summary>
    /// Returns the message for the Lua error, and whether Lua should add the position in the script. An exception that began as an error in
    /// another script already contains its position.
    /// </summary>
    public (string Message, bool AddPosition) Take() => (pendingMessage, pending is not LuaException);

    /// <summary>
    /// Makes an exception from a Lua error. If the error was caused by an exception of the host, this becomes the inner exception.
    /// </summary>
    /// <param name="explanation">The message, a zero character and the stack trace.</param>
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
        // Lua puts the position in the script before the message of the host's exception, so compare only the end.
        var beganInHost = pending is not null && message.EndsWith(pendingMessage, StringComparison.Ordinal);
        var cause = beganInHost ? pending : null;
        pending = null;
        return new LuaException(message, stackTrace, cause);
    }

    /// <summary>Returns the message for a wrong argument, with the names of the member and its parameter.</summary>
    static string Describe(LuaArgumentException error, string member)
    {
        var nameEnd = member.IndexOf('(');
        var parameters = member[(nameEnd + 1)..^1].Split(", ", StringSplitOptions.RemoveEmptyEntries);
        var parameter = error.Index <= parameters.Length ? parameters[error.Index - 1] : error.Index.ToString();
        return $"bad argument '{parameter}' to '{member[..nameEnd]}' ({error.Message})";
    }
}
