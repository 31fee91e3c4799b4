namespace Trelm.Engine;

/// <summary>Carries errors over the border: exceptions of the host into the scripts, and script errors into exceptions.</summary>
sealed class LuaErrors
{
    Exception? pending;
    string pendingText = "";

    /// <summary>Remembers what went wrong in an exposed member, until the wrapper in Lua raises it.</summary>
    /// <param name="member">Name and parameters, as in "Unit.Hit(self, damage)".</param>
    public void Remember(Exception exception, string member)
    {
        pending = exception;
        pendingText = exception switch
        {
            LuaArgumentException argument => Describe(argument, member),
            // engine objects may always be nil, but not every member can do without
            NullReferenceException => $"'{member}' needs an object that is nil or destroyed",
            _ => exception.Message,
        };
    }

    /// <summary>The text to raise. A script error that only passes through keeps its first position.</summary>
    public (string Text, bool AddPosition) Take() => (pendingText, pending is not LuaException);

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
